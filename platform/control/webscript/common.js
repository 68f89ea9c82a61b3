
// ---- For all values ----
ZV.isNull = function (value) { return value === null || value === undefined; };
ZV.choose = function (condition, whenTrue, otherwise) { return condition ? whenTrue : otherwise; };
ZV.define({
    isNumber: function (text) { return /^\s*[-+]?(\d+\.?\d*|\.\d+)([eE][-+]?\d+)?\s*$/.test(text); },
    number: function (text) { return /\S/.test(text) && isFinite(text) ? Number(text) : null; },
    rgb: function (red, green, blue) { return red + green * 256 + blue * 65536; },
    // As text that a page can show whatever it contains.
    html: function (text) {
        return String(text).replace(/&/g, "&amp;").replace(/</g, "&lt;").replace(/>/g, "&gt;")
            .replace(/"/g, "&quot;");
    }
});
