
// ---- Dates and times: Date objects ----
ZV.today = function () {
    var now = new Date();
    return new Date(now.getFullYear(), now.getMonth(), now.getDate());
};
ZV.now = function () { return new Date(); };
ZV.define({
    // "yyyy-mm-dd" or year, month and day; null when there is no such day
    date: function (year, month, day) {
        if (month === undefined) {
            var parts = /^\s*(\d{1,4})-(\d{1,2})-(\d{1,2})\s*$/.exec(year);
            return parts ? ZV.date(Number(parts[1]), Number(parts[2]), Number(parts[3])) : null;
        }
        var date = new Date(2000, month - 1, day);
        date.setFullYear(year, month - 1, day);
        return date.getMonth() === month - 1 && date.getDate() === day ? date : null;
    },
    isDate: function (text) { return ZV.date(text) !== null; },
    year: function (date) { return date.getFullYear(); },
    month: function (date) { return date.getMonth() + 1; },
    day: function (date) { return date.getDate(); },
    dayNumber: function (date) { return date.getDay() + 1; },
    hour: function (time) { return time.getHours(); },
    minute: function (time) { return time.getMinutes(); },
    second: function (time) { return time.getSeconds(); },
    // Days may be an hour shorter or longer.
    daysAfter: function (first, second) {
        function dayOf(date) { return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()); }
        return (dayOf(second) - dayOf(first)) / 86400000;
    },
    relativeDate: function (date, days) {
        var other = new Date(date.getTime());
        other.setDate(other.getDate() + days);
        return other;
    },
    secondsAfter: function (first, second) {
        return Math.trunc ? Math.trunc((second - first) / 1000) : parseInt((second - first) / 1000, 10);
    }
});
