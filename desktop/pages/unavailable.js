document.querySelector('a').href = new URLSearchParams(location.search).get('address');
