import { type IUniform, type Material, Mesh, type Object3D } from 'three';

/** A change of a painted colour, applied before any light falls on it. */
interface Recolouring {
  /** All copies under one key share one program; what differs between them stands in their `values`. */
  key: string;
  /** GLSL: declares the values. */
  declares: string;
  values: Record<string, IUniform>;
  /** GLSL: changes `diffuseColor.rgb`. `ownHeight` is the height of the point in its own geometry. */
  paint: string;
}

/** Gives every mesh under a node copies of its materials that paint otherwise; `mark` finds them again later. */
export function recolour(
  root: Object3D,
  mark: Record<string, unknown>,
  changeFor: (mesh: Mesh) => Recolouring,
): void {
  root.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    const change = changeFor(node);
    const repaint = (material: Material) => {
      const copy = repainted(material, change);
      Object.assign(copy.userData, mark);
      return copy;
    };
    node.material = Array.isArray(node.material) ? node.material.map(repaint) : repaint(node.material);
  });
}

function repainted(material: Material, { key, declares, values, paint }: Recolouring): Material {
  const copy = material.clone();
  copy.onBeforeCompile = (program) => {
    Object.assign(program.uniforms, values);
    program.vertexShader = `varying float ownHeight;\n${program.vertexShader}`.replace(
      '#include <begin_vertex>',
      '#include <begin_vertex>\nownHeight = position.y;',
    );
    program.fragmentShader = `varying float ownHeight;\n${declares}\n${program.fragmentShader}`.replace(
      '#include <map_fragment>',
      `#include <map_fragment>\n{\n${paint}\n}`,
    );
  };
  copy.customProgramCacheKey = () => key;
  return copy;
}
