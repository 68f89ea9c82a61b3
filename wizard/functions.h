// The functions that scripts call by their names; each is one row in functions.cpp, which takes their
// arguments apart. Unnamed ones are left over from scripts of former days.
#pragma once

#include <string>

#include "runtime/script/call.h"
#include "win32/types.h"

// ---- The end of a wizard: a painter opens on the new object ----
// Of the source, `sourceKind` says whether it is a SELECT or a procedure's call, 0, or describes columns, 1;
// then the rows may still come from `procedureCall`. `kind` is one of PZV_NEWSTYLE.
void kxpzv_zv_painter(const std::string& source, const std::string& style, int kind, int sourceKind,
                      const std::string& procedureCall);
void kxpzv_zv_painter_ole(const std::string& source, const std::string& style, const std::string& target,
                          const std::string& grouping, int kind, int sourceKind,
                          const std::string& procedureCall);
void kxpzv_zv_painter_crosstab(const std::string& source, const std::string& style, const std::string& rows,
                               const std::string& values, const std::string& columns, int kind,
                               int sourceKind, int isDynamic, const std::string& procedureCall);
void kxpzv_zv_painter_graph(const std::string& source, const std::string& style, const std::string& category,
                            const std::string& values, const std::string& series, const std::string& title,
                            int graphType, int kind, int sourceKind, const std::string& procedureCall);
void kxpzv_zv_painter_composite(const std::string& reportList, int reportCount, int kind);

// ---- Where the rows come from ----
void kxpzv_sql_select(int style);
KX_CALLVALUE kxpzv_get_select_stmt();
void kxpzv_init_opendatasource();
void kxpzv_storedproc_init();
KX_CALLVALUE kxpzv_zv_proclist(bool includeSystem, int);
KX_CALLVALUE kxpzv_get_execsyn(int number, const std::string&);
KX_CALLVALUE kxpzv_zv_getspsource(int number);
KX_CALLVALUE kxpzv_quick_select(HWND owner);
KX_CALLVALUE kxpzv_zv_get_query(HWND owner);
KX_CALLVALUE kxpzv_zv_validate_query(const std::string& query);
KX_CALLVALUE kxpzv_zv_query2kxselect(const std::string& query);
KX_CALLVALUE kxpzv_zv_getspcolnames(const std::string& source);
void kxpzv_zv_setmanual(int isManual);
KX_CALLVALUE kxpzv_zv_canidentifysystemprocs();

// ---- What the object is to be ----
KX_CALLVALUE kxpzv_getzvsyntax(const std::string& source, const std::string& style, int sourceKind);
KX_CALLVALUE kxpzv_getzvlist();
KX_CALLVALUE kxpzv_validatenestzv(const std::string& entry, int);
KX_CALLVALUE kxpzv_zv_getstyle(int textColor, int textBorder, int columnColor, int columnBorder,
                               bool isFreeform);
KX_CALLVALUE kxpzv_zv_getsyscolornumber(const std::string& name);
void kxpzv_zv_getcolors(HWND colorList);
KX_CALLVALUE kxpzv_zv_getcoloroption(const std::string& key);
void kxpzv_zv_saveoptions(const std::string& key, const std::string& value);
KX_CALLVALUE kxpzv_zv_getoptions(const std::string& key);
KX_CALLVALUE kxpzv_zv_isquon();
KX_CALLVALUE kxpzv_zv_getlabelinifile(HWND);
KX_CALLVALUE kxpzv_zv_getlabelinfo(const std::string& kind, const std::string& section,
                                   const std::string& key, int defaultNumber, const std::string& defaultText,
                                   const std::string& file);
KX_CALLVALUE kxpzv_zv_getpredefinedlabels(const std::string& file);
