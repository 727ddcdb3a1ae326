/** Tells when the graphics card has finished the last picture, so that pictures never pile up there. */
export function frameFence(gl: WebGL2RenderingContext) {
  let fence: WebGLSync | null = null;
  return {
    isReady(): boolean {
      if (fence && gl.clientWaitSync(fence, 0, 0) === gl.TIMEOUT_EXPIRED) return false;
      gl.deleteSync(fence);
      fence = null;
      return true;
    },
    /** Called right after a picture was ordered. */
    set(): void {
      gl.deleteSync(fence);
      fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
      gl.flush();
    },
  };
}
