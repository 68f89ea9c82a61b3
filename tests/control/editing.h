// People type into the running control: real keys, real clicks.
#pragma once

#include "running.h"

// A grid of a text, a list and a date.
inline const std::string kSmall = R"source(release 9;
zevoform(units=1 color=16777215 processing=1 grid.lines=0)
header(height=20 color="536870912")
detail(height=20 color="536870912")
table(column=(type=char(10) name=code validation="len(code) = 3" validationmsg="'Three letters, not ' + getText()")
 column=(type=char(1) name=kind values="Red	R/Green	G/Dark green	D/")
 column=(type=date name=day))
text(band=header name=code_t text="Code" x="10" y="2" height="16" width="100")
text(band=header name=kind_t text="Kind:" x="114" y="2" height="16" width="100")
text(band=header name=day_t text="Day" x="218" y="2" height="16" width="100")
column(band=detail id=1 name=code tabsequence=10 x="10" y="2" height="16" width="100" resizeable=1 moveable=1 edit.case=upper)
column(band=detail id=2 name=kind tabsequence=20 x="114" y="2" height="16" width="100" resizeable=1 moveable=1 ddlb.required=yes)
column(band=detail id=3 name=day tabsequence=30 x="218" y="2" height="16" width="100" resizeable=1 moveable=1 editmask.mask="dd.mm.yyyy" editmask.spin=yes editmask.spinrange="2000-01-01~~~~2020-12-31")
)source";

inline int NumberOf(const Running& running, const char* path) {
    return std::stoi(zveDescribe(running.control, path));
}

inline void GoTo(const Running& running, long row, int column) {
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, row, column), 0);
}

// Two columns, with what else stands in the row before or behind them.
inline std::string RowWith(const std::string& behind, const std::string& before, const char* style = "0") {
    return "release 9;\nzevoform(units=1 processing=" + std::string(style) +
           ") detail(height=40)\ntable(column=(type=long name=a) column=(type=long name=b))\n"
           "data(1,2,3,4,5,6,)\n" +
           behind +
           "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"12\" height=\"16\" width=\"50\")\n"
           "column(band=detail id=2 name=b tabsequence=20 x=\"80\" y=\"12\" height=\"16\" width=\"50\")\n" +
           before;
}

// Two records, whose cells show their values otherwise than they are kept.
inline const std::string kShown = R"source(release 9;
zevoform(units=1 color=16777215 processing=0)
header(height=0 color="536870912")
detail(height=100 color="536870912")
table(column=(type=char(10) name=phone) column=(type=char(10) name=kind values="Dark green	D/Red	R/")
 column=(type=datetime name=at) column=(type=char(1) name=size values="Small	S/Large	L/"))
column(band=detail id=1 name=phone tabsequence=10 x="10" y="2" height="16" width="100" editmask.mask="(###) ###")
column(band=detail id=2 name=kind tabsequence=20 x="120" y="2" height="16" width="100" ddlb.limit=4 ddlb.allowedit=yes)
column(band=detail id=3 name=at tabsequence=30 x="230" y="2" height="16" width="100" format="dd/mm/yyyy hh:mm" edit.limit=0)
column(band=detail id=4 name=size tabsequence=40 x="10" y="30" height="40" width="100" radiobuttons.columns=1)
data("123456","D","2024-04-03 08:15:00","S","7","R","2024-04-03 08:15:37","L"))source";
