// Read by browsers that know nothing of what the rest of the page is written in.
(function () {
  if (window.structuredClone && Object.hasOwn && [].at) return;
  var loader = document.querySelector('.boot-loader');
  var sentence = document.querySelector('.boot-screen p');
  if (!loader || !sentence) return;
  loader.parentNode.removeChild(loader);
  sentence.parentNode.style.minHeight = '100vh';
  sentence.style.maxWidth = '20em';
  sentence.style.padding = '0 1em';
  sentence.textContent =
    'Votre navigateur est trop ancien pour Korvane. Mettez-le à jour, puis revenez : votre place est gardée. ' +
    'Sur iPhone et iPad, il faut iOS\u00a015.6 ou une version plus récente.';
})();
