
// ---- What expressions are made of, and typing into a table that shows an object ----
// A page shows and takes numbers as its country writes them.
ZV.point = ".";
ZV.thousands = ",";
ZV.written = function (value) {
    return typeof value === "number" ? String(value).replace(".", ZV.point) : String(value);
};
// Both sides may be null, so that one of them alone can decide.
ZV.and = function (left, right) { return left === false || right === false ? false : left && right; };
ZV.or = function (left, right) { return left === true || right === true ? true : left === null ? null : right; };
// Texts, of which one may be missing. Of the sides: 1 the left one is fixed, 2 the right one, 4 the left has words.
ZV.join = function (left, right, sides) {
    if (ZV.isNull(left)) return ZV.isNull(right) || sides & 6 ? null : ZV.written(right);
    if (ZV.isNull(right)) return sides & 1 ? null : ZV.written(left);
    return ZV.written(left) + ZV.written(right);
};
// Without what binary numbers add to decimal ones.
ZV.exact = function (number) { return isFinite(number) ? Number(number.toPrecision(15)) : null; };
ZV.define({
    plus: function (left, right) {
        return typeof left === "number" && typeof right === "number" ? ZV.exact(left + right)
                                                                     : ZV.written(left) + ZV.written(right);
    },
    // Thousands have three digits behind each separator: "1.5" isn't fifteen anywhere.
    number: function (text) {
        if (typeof text === "number") return text;
        var parts = text.replace(/^\s+|\s+$/g, "").replace(/\s/g, " ").split(ZV.point);
        var groups = parts[0].split(ZV.thousands);
        for (var i = 1; i < groups.length; ++i)
            if (!/^\d{3}$/.test(groups[i])) return null;
        var plain = [groups.join("")].concat(parts.slice(1)).join(".");
        return /\S/.test(plain) && isFinite(plain) ? Number(plain) : null;
    },
    isNumber: function (text) { return ZV.number(text) !== null; },
    minus: function (left, right) { return ZV.exact(left - right); },
    times: function (left, right) { return ZV.exact(left * right); },
    over: function (left, right) { return ZV.exact(left / right); },
    power: function (left, right) { return ZV.exact(Math.pow(left, right)); },
    negative: function (number) { return -number; },
    not: function (condition) { return !condition; },
    isEqual: function (left, right) { return left === right; },
    isOther: function (left, right) { return left !== right; },
    isLess: function (left, right) { return left < right; },
    isAtMost: function (left, right) { return left <= right; },
    isMore: function (left, right) { return left > right; },
    isAtLeast: function (left, right) { return left >= right; }
});
// What a field shows can be typed there, too: "$5", "(5)" for a sum that is missing, and of shares "12.5%".
ZV.amount = function (typed, isShare) {
    var bare = typed.replace(/[$\u00A2-\u00A5\u20A0-\u20CF]/g, "").replace(/^\s*\((.+)\)\s*$/, "-$1");
    var share = isShare && /^(.*)%\s*$/.exec(bare), number = ZV.number(share ? share[1] : bare);
    return share && number !== null ? ZV.exact(number / 100) : number;
};
// Formats such as "#,##0.00"; others leave a value as it is.
ZV.formatted = function (value, format) {
    if (value === null) return "";
    var parts = /^([#0,]+)(?:\.(0*)(#*))?$/.exec(format);
    if (typeof value !== "number" || !parts) return ZV.written(value);
    var least = (parts[2] || "").length, most = least + (parts[3] || "").length;
    var texts = Math.abs(ZV.round(value, most)).toFixed(most).split(".");
    var whole = texts[0], decimals = texts[1] || "";
    while (decimals.length > least && decimals.charAt(decimals.length - 1) === "0")
        decimals = decimals.slice(0, -1);
    if (parts[1].indexOf("0") < 0 && whole === "0") whole = "";
    if (parts[1].indexOf(",") >= 0) whole = whole.replace(/\B(?=(\d{3})+$)/g, ZV.thousands);
    return (ZV.round(value, most) < 0 ? "-" : "") + whole + (decimals && ZV.point + decimals);
};
// `object` has columns by their numbers, computed fields and the values of the rows. What a column's rule
// refuses goes back to what was there.
ZV.takeEntries = function (table, object) {
    function problemOf(column, values, typed, value) {
        if (!object.validates) return "";
        if (value === null && typed !== "") return '"' + typed + "\" can't be a value of " + column.name + ".";
        var answer = column.rule ? column.rule(values, typed) : true;
        if (answer !== false && answer !== 0) return "";
        return column.message && column.message(values, typed) ||
            '"' + typed + '" breaks the validation rule of ' + column.name + ".";
    }
    function showFields(row) {
        var cells = table.getElementsByTagName("td");
        for (var i = 0; i < cells.length; ++i) {
            var field = cells[i].getAttribute("data-field");
            if (field === null || cells[i].getAttribute("data-row") !== row) continue;
            field = object.fields[field];
            cells[i].textContent = ZV.formatted(field.value(object.rows[row], ""), field.format);
        }
    }
    ZV.listen(table, "change", function (entry, event) {
        var number = entry.getAttribute("data-column"), row = entry.getAttribute("data-row");
        if (number === null) return;
        var column = object.columns[number], values = object.rows[row], before = values[number];
        var typed = entry.value;
        var value = !column.isNumber ? typed : ZV.amount(typed, column.isShare);
        values[number] = value;
        var problem = problemOf(column, values, typed, value);
        if (problem) {
            values[number] = before;
            entry.value = entry.defaultValue;
            event.stopImmediatePropagation();
            window.alert(problem);
            entry.focus();
            return false;
        }
        if (column.format && value !== null) entry.value = ZV.formatted(value, column.format);
        entry.defaultValue = entry.value;
        showFields(row);
    });
};
