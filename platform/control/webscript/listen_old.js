
ZV.listen = function (element, event, handler) {
    element["on" + event] = function (happened) {
        happened = happened || window.event;
        return handler(happened.target || happened.srcElement, happened);
    };
};
