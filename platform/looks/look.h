// What something looks like, wherever it stands, and the functions that draw it.
#pragma once

#include <string>
#include <vector>

#include "looks/border.h"

namespace looks {

struct Look {
    KXDRAW_ATTR* pen = nullptr;
    KXDRAW_ATTR* brush = nullptr;
    KXDRAW_ATTR* background = nullptr;
    KXDRAW_ATTR* font = nullptr;
    DWORD textColor = 0;
    bool isSelected = false;  // stands in a selected row, whose texts are as light as a box's ground
    UINT textFlags = 0;       // as DrawText takes them
    bool inMiddle = false;    // a lone line stands in the middle of its height
    int border = 0;
    int secondBorder = 0;
    bool rightToLeft = false;

    // Text or caption; a nested report's name.
    std::string text;
    // The text as it was broken for a layout that several devices share; empty: each device breaks it by
    // itself. Of a justified text those that end a paragraph end with "\n", and aren't spread.
    std::vector<std::string> lines;
    int lineHeight = 0;  // of these lines, in layout pixels

    // Shapes, in layout pixels
    SIZE corners;  // round rectangle
    POINT start;   // arc, chord, pie
    POINT end;

    std::string pictureFile;  // picture, button
    bool keepsShape = false;  // the picture; otherwise it fills its place
    bool invert = false;

    // Buttons
    int action = 0;
    bool defaultPicture = false;  // the action's own
    bool enabled = false;

    // Check boxes and radio buttons
    int boxStyle = 0;  // as BoxOfStyle tells it
    int alignment = 0;
    bool textOnLeft = false;
    int columnsAcross = 1;
    std::vector<std::string> items;
    int chosen = -1;  // of the items; of a check box 0 on, 1 off, 2 neither
};

enum class Shape { Arc, Chord, Ellipse, Pie, Rectangle, RoundRectangle };

// Rectangles are the device's, their edges in order; a line goes from the left top to the right bottom as
// given.
void DrawShape(Canvas& canvas, const Look& look, Shape shape, const RECT& rect);
void DrawLine(Canvas& canvas, const Look& look, const RECT& ends);
void DrawTextBox(Canvas& canvas, const Look& look, const RECT& rect);
// From the corner of a group box to its caption, in layout pixels.
constexpr int kCaptionGap = 8;
void DrawGroupFrame(Canvas& canvas, const Look& look, const RECT& rect);
void DrawCheck(Canvas& canvas, const Look& look, const RECT& rect);
bool CheckAt(Canvas& canvas, const Look& look, const RECT& rect, POINT point);  // the box or its label
void DrawRadios(Canvas& canvas, const Look& look, const RECT& rect);
int RadioAt(const Look& look, const RECT& rect, POINT point);  // which of the items; -1: none

// Pictures are loaded at the size at which they are drawn, and kept by whoever draws them again. Null: none
// to show. The module holds the pictures of the buttons' actions.
PictureOwner LoadPicture(const Look& look, HINSTANCE module, const SIZE& size, bool isForPaper = false);
void DrawPicture(Canvas& canvas, const Look& look, const KXVM_PICTURE* picture, const RECT& rect);
// The frame of another program's object, with its name where that is known.
void DrawEmbedded(Canvas& canvas, const Look& look, const RECT& rect);
// Where the picture and the caption of a button go.
RECT ButtonFace(const Canvas& canvas, const RECT& rect);
void DrawButton(Canvas& canvas, const Look& look, const KXVM_PICTURE* picture, const RECT& rect);

// Where its text goes within the rectangle that its border surrounds.
RECT TextPlace(const Canvas& canvas, const Look& look, RECT rect, int lineHeight);
// Whether something shows with that border around it.
bool ShowsWith(const Canvas& canvas, const RECT& rect, int border);
int LineHeight(const TEXTMETRIC& metrics);

}  // namespace looks
