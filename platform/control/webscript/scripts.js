
// ---- What scripts ask a table that shows an object. Rows and columns count from 1 ----
ZV.rowCount = function (table) { return table.rows.length; };
ZV.getCell = function (table, row, column) {
    var line = table.rows[row - 1];
    return line && line.cells[column - 1] || null;
};
ZV.getItem = function (table, row, column) {
    var cell = ZV.getCell(table, row, column);
    return cell && cell.textContent;
};
ZV.showRow = function (table, row) {
    if (table.rows[row - 1]) table.rows[row - 1].scrollIntoView();
};
