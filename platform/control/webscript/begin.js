// Functions of Zevoform objects for web pages. Several of these files may be on one page.
var ZV = ZV || {};

// Like the objects' own functions, these answer null when one of their arguments is null.
ZV.define = ZV.define || function (functions) {
    function withNulls(work) {
        return function () {
            for (var i = 0; i < arguments.length; ++i)
                if (arguments[i] === null) return null;
            return work.apply(ZV, arguments);
        };
    }
    for (var name in functions) ZV[name] = withNulls(functions[name]);
};
