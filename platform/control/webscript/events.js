
// ---- Events of a table that shows an object ----
// They go to the page's functions <object>_clicked, _doubleClicked and _itemChanged, as far as there are any,
// with the row from 1 and the cell. One that answers false keeps the browser from doing its part.
ZV.handleEvents = function (table, object) {
    var names = {click: "clicked", dblclick: "doubleClicked", change: "itemChanged"};
    function tell(event) {
        ZV.listen(table, event, function (element) {
            var handler = window[object + "_" + names[event]];
            var cell = element;
            while (cell && cell !== table && cell.tagName !== "TD") cell = cell.parentNode;
            if (handler && cell && cell !== table) return handler(cell.parentNode.rowIndex + 1, cell);
        });
    }
    for (var event in names) tell(event);
};
