#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"

namespace {

// A button shows its action's picture or one from a file.
void DropPicture(const PZV_ITEM& item) {
    if (!item.control->value("filename").empty()) pzvStoreInControl(item, "filename", "");
}
bool HasOwnPicture(const PZV_ITEM& item) {
    return !item.control->flag("defaultpicture");
}

const PZV_PROPERTY kButton[] = {
    {"SupressEventProcessing", SWITCH("General", "Suppress Event", "yes", "no")},
    {"Enabled", SWITCH("General", "Enabled", "yes", "no")},
    {"Text", LINE("General", "Text"), {.set = pzvSetText}},
    {"HTextAlign",
     CHOICE("General", "Horizontal Alignment", "Center (0)|Left (1)|Right (2)", "0|1|2") "\tExpression=true"},
    {"VTextAlign", CHOICE("General", "Vertical Alignment", "Center (0)|Top (1)|Bottom (2)|MultiLine (3)",
                          "0|1|2|3") "\tExpression=true"},
    {"Action",
     CHOICE("General", "Action",
            "User Defined (0)|Retrieve (Yield) (1)|Retrieve (2)|Cancel (3)|PageNext (4)|PagePrior "
            "(5)|PageFirst (6)|PageLast (7)|Sort (8)|Filter (9)|DeleteRow (10)|AppendRow "
            "(11)|InsertRow (12)|Update (13)|SaveRowsAs (14)|Print (15)|Preview (16)|PreviewWithRulers "
            "(17)|QueryMode (18)|QuerySort (19)|QueryClear (20)",
            "0|1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|16|17|18|19|20") "\tExpression=true"},
    {"DefaultPicture", SWITCH("General", "Action Default Picture", "yes", "no"), {.follow = DropPicture}},
    {"Filename",
     "DataType=string\tGroup=General\tStyle=File\tUI=Bitmap\tLabel=&Picture File\tExpression=true",
     {.shown = HasOwnPicture}},
};

}  // namespace

PZV_PROPERTIES pzvButtonProperties() {
    return kButton;
}
