
// ---- Numbers ----
ZV.define({
    abs: function (number) { return Math.abs(number); },
    ceiling: function (number) { return Math.ceil(number); },
    "int": function (number) { return Math.floor(number); },
    mod: function (number, divisor) { return divisor === 0 ? null : number % divisor; },
    sqrt: function (number) { return number < 0 ? null : Math.sqrt(number); },
    exp: function (number) { return Math.exp(number); },
    log: function (number) { return number <= 0 ? null : Math.log(number); },
    // Halves go away from zero. The decimal text is shifted: 1.005 * 100 would fall short of 100.5.
    round: function (number, digits) {
        function shifted(value, places) {
            var parts = String(value).split("e");
            return Number(parts[0] + "e" + (Number(parts[1] || 0) + places));
        }
        var size = shifted(Math.round(shifted(Math.abs(number), digits)), -digits);
        return number < 0 ? -size : size;
    },
    truncate: function (number, digits) {
        var factor = Math.pow(10, digits);
        var size = Math.floor(Number((Math.abs(number) * factor).toPrecision(15))) / factor;
        return number < 0 ? -size : size;
    }
});
