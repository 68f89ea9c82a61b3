
ZV.listen = function (element, event, handler) {
    element.addEventListener(event, function (happened) {
        if (handler(happened.target, happened) === false) happened.preventDefault();
    });
};
