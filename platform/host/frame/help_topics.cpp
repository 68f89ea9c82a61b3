#include "host/frame/help_topics.h"

namespace host {

// By their numbers. The first one answers for topics that have no text.
const std::vector<HelpTopic>& HelpTopics() {
    // clang-format off: a text reads best in lines of its own
    static const std::vector<HelpTopic> topics{
        {0, "The Zevoform Painter",
         R"(<p>Here you draw reports and data-entry forms. A layout consists of <b>bands</b>: the header stands on top of
each page, the detail comes once for each row, and summary and footer end the report and the page. In the
bands lie <b>controls</b>: columns, texts, computed fields, pictures and shapes.</p>
<h3>Open an object</h3>
<p><b>File &gt; Open</b> lists the objects of the libraries; type a part of the name or the comment to find
one. <b>Browse Files</b> opens an object that lies in a file of its own. The objects opened last stand at the
end of the File menu.</p>
<h3>Select</h3>
<p>Click a control, add others with Ctrl and a click, or draw a frame round them. The properties of what is
selected stand in the Properties pane, where you change them.</p>
<h3>Arrange the panes</h3>
<p>Drag the gap between two panes to size them. Close a pane with the cross on its tab; the <b>View</b> menu
brings it back. The arrangement is kept.</p>)"},
        {97, "Database Binary/Text Large Object",
         R"(<p>Stands for what a database keeps as a large object: a picture, a document or a long text. It isn't retrieved
with the rows, and can't be opened here yet: a frame shows where it is.</p>
<p>Choose the <b>Table</b> and its column. The <b>Key Clause</b> finds the row: <b>emp_id = :emp_id</b> takes
the value of the column emp_id. The <b>File template</b> tells which program knows such files.</p>)"},
        {98, "New Name",
         R"(<p>Gives the selected control another name. Expressions find a control by its name.</p>
<p>A name begins with a letter and goes on with letters, digits, $ and _. No two controls of an object have
the same name.</p>)"},
        {99, "Zoom",
         R"(<p>Shows the layout larger or smaller. Choose a percentage or write your own under <b>Custom</b>.</p>
<p>A zoomed layout is there to look at; choose 100% to go on drawing.</p>)"},
        {100, "Options: General",
         R"(<p>With <b>Snap to Grid</b> controls that you place or drag stand on the points of a grid; <b>X</b> and
<b>Y</b> are the distances between these. <b>Show Edges</b> draws a thin line around each control.</p>
<p><b>Retrieve on Preview</b> fetches the rows as soon as the preview opens.</p>)"},
        {101, "Options: Generation",
         R"(<p>How new objects look. Choose a <b>Presentation Style</b>, then the colors and borders that its texts and
columns get.</p>
<p>Texts that are higher than the <b>Wrap Height</b> are broken into lines. Objects that are there already
stay as they are.</p>)"},
        {102, "Columns of a Report",
         R"(<p>Lists the columns that the report's data source gives: their names, their types and what the database calls
them.</p>)"},
        {103, "Column Specifications",
         R"(<p>Lists the columns of the data source. For each you can say what it holds in a new row, which condition a
new value has to fulfil, and the message that people see when it doesn't.</p>
<p>The message is an expression: put a plain text between quotes.</p>)"},
        {104, "Crosstab Definition",
         R"(<p>Drag columns of the source to <b>Columns</b>, <b>Rows</b> and <b>Values</b>: for each combination of a
column and a row the crosstab shows what its values come to. Double-click an entry to change it.</p>)"},
        {105, "Specify Group Columns",
         R"(<p>Rows with the same values in these columns stand together, under a header of their own and above a trailer
in which there is room for sums.</p>
<p>Drag columns to the right, the first one first. An expression can take the place of a column. The rows have
to be sorted in the same order.</p>)"},
        {107, "Print Specifications",
         R"(<p>The margins, the paper and its orientation. <b>Default</b> leaves the choice to the printer.</p>
<p><b>Newspaper Columns</b> puts several columns of rows beside each other on a page. <b>Prompt before
printing</b> asks for the printer each time. The <b>Document Name</b> is what lists of print jobs show.</p>)"},
        {108, "Data Retained On Save",
         R"(<p>These rows are saved with the object, which shows them without asking a database.</p>
<p><b>Add</b> and <b>Insert</b> make a row to type into; <b>Retrieve</b> takes the rows from the database.</p>)"},
        {109, "Modify Result Set Description",
         R"(<p>Says by hand which columns the data source gives, where no SELECT tells. The columns stand in the order in
which their values come; a text needs a length, a decimal its places behind the point.</p>
<p>For a stored procedure <b>More</b> shows how it is called.</p>)"},
        {113, "Edit Mask",
         R"(<p>Says how a column is typed, sign by sign: in <b>###,##0.00</b> or <b>mm/dd/yy</b> people only fill in what
is missing. Try the mask in the test field.</p>
<p>With a spin control arrows change the value step by step, between the limits that you give or along a code
table.</p>)"},
        {115, "Specify Retrieve Arguments",
         R"(<p>What has to be known before rows can be retrieved. Each argument has a name and a type, and the SELECT uses
it as <b>:name</b>. Types that end in <b>List</b> take several values.</p>
<p>Arguments get their values in this order.</p>)"},
        {116, "Display Formats",
         R"(<p>How a value is shown; the value itself stays as it is. <b>#,##0.00</b> shows a number, <b>dd.mm.yyyy</b> a
day, and <b>[general]</b> what suits the type.</p>
<p>A number can have up to four formats with semicolons between them: for positive, negative, zero and missing
values. Type a value and press <b>Test</b> to see it.</p>)"},
        {117, "Specify Label Specifications",
         R"(<p>The size of a label, how many stand on a sheet, and the gaps between them. Choose your labels under
<b>Predefined Label</b>, or measure them.</p>
<p>The margins are those of the sheet. <b>Arrangement</b> says whether the rows go across or down.</p>)"},
        {118, "Specify Rows in Detail",
         R"(<p>How many rows stand beside each other in one detail band. Each column that is to show the second one needs
a copy that belongs to it.</p>)"},
        {119, "Specify Filter",
         R"(<p>Of the rows that are retrieved only those are shown for which this condition is true, such as <b>salary
&gt; 50000 and dept_id = 3</b>. An empty one shows all.</p>
<p>Functions and columns that you click are written at the caret. <b>Verify</b> tells whether the condition
can be read.</p>)"},
        {120, "Modify Expression",
         R"(<p>Computes a value from columns, functions and signs: <b>price * quantity</b>, or <b>sum(salary for group
1)</b>. Texts stand between quotes.</p>
<p>Functions and columns that you click are written at the caret. <b>Verify</b> tells whether the expression
can be read.</p>)"},
        {121, "Function for Toolbar",
         R"(<p>Choose a function. Its button in the toolbar then makes a computed field that applies it to the selected
column.</p>)"},
        {124, "Select Column",
         R"(<p>Puts another column of the data source on the layout. Where a detail band shows several rows, also choose
the row whose value it shows.</p>)"},
        {125, "Repeating Value Suppression",
         R"(<p>When one of these columns has the same value as in the row above, it stays empty there. The order counts:
as soon as one column changes, those behind it are shown again.</p>)"},
        {128, "Prompt For Criteria",
         R"(<p>Choose the columns for which people are asked before rows are retrieved. They say which rows they want, and
the database gives no others.</p>
<p>With <b>Equality Required</b> a column takes a value and no comparison; with <b>Override Edit</b> it takes
any text, whatever its edit style is.</p>)"},
        {129, "Specify Update Properties",
         R"(<p>How changed rows come back into the database: the table, the columns that may be written, and the key by
which a row is found again.</p>
<p>The <b>Where Clause</b> says when a change is refused because somebody else changed the row meanwhile: the
more columns it compares, the safer. An identity column gets its value from the database.</p>)"},
        {130, "Result Set Description",
         R"(<p>Describes the columns of an object whose rows come from no database. Give each a name and a type; a text
also needs a length, a decimal its places behind the point.</p>)"},
        {131, "Specify Sort Columns",
         R"(<p>Drag the columns to the right by which the rows are put in order, the most important one first. Take away
the tick under <b>Ascending</b> to begin with the largest value.</p>
<p>An expression can take the place of a column.</p>)"},
        {132, "Select Stored Procedure",
         R"(<p>Choose the procedure of the database that gives the rows. Those that belong to the database itself are
listed only on request. <b>More</b> shows what the procedure does.</p>)"},
        {133, "Query Governor",
         R"(<p>Keeps reports from asking too much of the database. Limit the rows and the time of a retrieval, and say how
many tables a query may join and in which way.</p>)"},
        {134, "Column Validation",
         R"(<p>A condition that each new value of the column has to fulfil, such as <b>salary &gt; 0</b>. Without one
every value is taken.</p>
<p>The message is an expression that gives the text that people see when a value is refused: put a plain text
between quotes.</p>)"},
        {163, "Print",
         R"(<p>Prints all pages, the current one, or those that you name: <b>2,5,8-10</b>. You can leave out the odd or
the even ones.</p>
<p><b>Print to File</b> makes a PDF instead.</p>)"},
        {164, "Describe Rows",
         R"(<p>Counts the rows: those that are shown, those that a filter hides, those that were changed, and those that
will be deleted in the database.</p>)"},
        {165, "Zoom",
         R"(<p>Shows the rows larger or smaller. You can go on working in them, and paper isn't affected.</p>)"},
        {166, "Zoom of the Print Preview",
         R"(<p>Shows the pages larger or smaller. They are printed in their own size.</p>)"},
        {195, "Filter Rows",
         R"(<p>Shows only the rows for which a condition is true; the others stay where they are. Write the condition, or
put it together: choose a column and a comparison, type a value, then press <b>And</b> or <b>Or</b>.</p>
<p>An empty condition shows all rows again.</p>)"},
        {196, "Retrieval Arguments",
         R"(<p>The object needs these values to know which rows to retrieve. Where several are taken, part them by
commas; by semicolons, when fractions have a comma.</p>)"},
        {197, "Import Rows",
         R"(<p>Adds the rows of a file behind those that are there: texts with tabs, commas or semicolons between the
columns, the first sheet of a workbook, or an XML document.</p>)"},
        {198, "Sort Rows",
         R"(<p>Choose the columns by which the rows are put in order, the most important one first. An expression will do,
too. <b>Descending</b> begins with the largest value.</p>)"},
        {199, "Save Rows As",
         R"(<p>Writes the rows to a file for other programs. The file's type says in which form.</p>)"},
        {200, "Retrieval Criteria",
         R"(<p>Say which rows you want. A row comes when everything in one of the lines is true for it; without any entry
all rows come.</p>
<p><b>Research</b> finds that value, <b>A%</b> what begins so, <b>&gt; 100</b> and <b>&gt;= 10 and &lt; 20</b>
what lies there, <b>is null</b> what is missing.</p>)"},
        {201, "Crosstab of the Rows",
         R"(<p>Says anew what the crosstab shows. Drag columns of the source to <b>Columns</b>, <b>Rows</b> and
<b>Values</b>; the object itself stays as it is.</p>)"},
        {202, "Sort by an Expression",
         R"(<p>Rows can be put in order by anything that can be computed from them, such as <b>length(name)</b> or
<b>price * quantity</b>.</p>)"},
        {204, "Select Report",
         R"(<p>Choose an object of the libraries that is to be shown within this one, for each row anew. When it has
retrieval arguments, say in its properties what they get.</p>)"},
        {242, "Arguments of a Nested Report",
         R"(<p>The report within needs these values to know which rows to retrieve. Give an expression for each; it is
computed for every row of the report around it.</p>
<p>Usually that is a column by which both belong together, such as <b>dept_id</b>.</p>)"},
        {244, "RichText Definition",
         R"(<p>How the letter's window looks to people who write in it: its bars, its colors, and which signs show that
otherwise nobody sees.</p>
<p><b>Display Only</b> lets them read and not write. <b>Header/Footer</b> gives each page a header and a
footer.</p>)"},
        {303, "Edit Style",
         R"(<p>How people see and type a column: as plain text, through a mask, as a check box or radio buttons, or from a
list. A list takes its entries from a code table or from the rows of another object.</p>
<p>A style with a name is kept in the database, and all columns that use it follow when it changes.</p>)"},
        {348, "Options: Prefixes",
         R"(<p>A new control is called by the prefix of its kind and a number, such as <b>t_1</b>. The names that are
there stay.</p>)"},
        {373, "Find",
         R"(<p>Looks for a text in the rows that are shown: in the column that you choose, from the current row on.
<b>Match Case</b> takes a and A for two letters.</p>)"},
        {630, "Save Template",
         R"(<p>Saves the XML template in the object, under a name. The comment helps to know it again. Another template of
the same name is replaced.</p>)"},
        {631, "Open Template",
         R"(<p>Opens one of the XML templates that the object has. The comment tells what it is for.</p>)"},
        {632, "XML Declaration",
         R"(<p>The first line of the document: the version of XML, the encoding in which it is written, and whether it can
be read without other files. UTF-8 holds every letter.</p>)"},
        {633, "Document Type Declaration",
         R"(<p>Tells other programs what kind of document this is: the name of its first element, and where its rules
stand. <b>SYSTEM</b> names an address, <b>PUBLIC</b> also a name that everybody knows.</p>)"},
        {634, "Element Attributes",
         R"(<p>Each attribute has a name and a value. The value is a text, or the expression or control whose value each
row puts there.</p>)"},
        {635, "Control Reference", R"(<p>Chooses the control whose value stands here in the document.</p>)"},
        {636, "CDATA Section",
         R"(<p>A text that is written as it stands, whatever signs it holds. Only <b>]]&gt;</b> can't be in it: that ends
the section.</p>)"},
        {637, "Comment",
         R"(<p>A remark for people who read the document; programs pass it over. Two hyphens can't stand beside each other
in it.</p>)"},
        {638, "Processing Instruction",
         R"(<p>An order to a program that reads the document. The <b>Target</b> names the program, the rest is for it
alone.</p>)"},
        {663, "Schema Options",
         R"(<p>A schema describes what the saved document may hold. Give its namespace a prefix and an address; the root
element holds schema and rows when both stand in one file.</p>)"},
        {3408, "Modify SQL Select",
         R"(<p>Which rows the object gets, in the database's own words. Functions and arguments that you click are written
at the caret, and what you have to replace in them is selected.</p>
<p><b>Verify</b> asks the database whether it can run the text. Columns that it no longer brings leave the
layout.</p>)"},
    };
    // clang-format on
    return topics;
}

}  // namespace host
