
// ---- Texts: positions count from 1, and 0 means that there is none ----
ZV.define({
    len: function (text) { return text.length; },
    lower: function (text) { return text.toLowerCase(); },
    upper: function (text) { return text.toUpperCase(); },
    left: function (text, length) { return text.substring(0, length); },
    right: function (text, length) { return text.substring(text.length - length); },
    mid: function (text, start, length) {
        return start < 1 ? "" : text.substring(start - 1, length === undefined ? text.length : start - 1 + length);
    },
    pos: function (text, wanted, start) {
        return wanted === "" ? 0 : text.indexOf(wanted, start === undefined ? 0 : start - 1) + 1;
    },
    replace: function (text, old, other) { return old === "" ? text : text.split(old).join(other); },
    leftTrim: function (text) { return text.replace(/^ +/, ""); },
    rightTrim: function (text) { return text.replace(/ +$/, ""); },
    trim: function (text) { return text.replace(/^ +| +$/g, ""); }
});
