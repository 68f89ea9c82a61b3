// What the pictures are put together from. One style for all: a 24-pixel field, dark outlines on whole
// pixels, blue for what moves or is found, green for what comes, red for what goes.
#pragma once

#include <span>

#define OUTLINE " fill='#ffffff' stroke='#43536b' stroke-width='1' stroke-linejoin='round' "
#define STROKE " fill='none' stroke-linecap='round' stroke-linejoin='round' stroke-width='2' "
#define BLUE "#2b6cb8"
#define GREEN "#2f8f55"
#define RED "#c9392f"

#define CYLINDER                                                       \
    "<path d='M2.5 5.5v12c0 3.3 13 3.3 13 0v-12' " OUTLINE             \
    "/>"                                                               \
    "<ellipse cx='9' cy='5.5' rx='6.5' ry='2.5' " OUTLINE              \
    "/>"                                                               \
    "<path d='M2.5 9.5c0 3.3 13 3.3 13 0M2.5 13.5c0 3.3 13 3.3 13 0' " \
    "fill='none' stroke='#43536b' stroke-width='1'/>"
#define PAGE "<path d='M4.5 2.5h9l5 5v14h-14z' " OUTLINE "/><path d='M13.5 2.5v5h5' " OUTLINE "/>"
#define PAGE_LINES "<path d='M7 8.5h4M7 11.5h8M7 14.5h5' stroke='#8fa0b8' stroke-width='1'/>"
#define LENS                                                           \
    "<circle cx='15.5' cy='14.5' r='4.5' fill='#dcebfa' stroke='" BLUE \
    "' stroke-width='1.6'/>"                                           \
    "<path d='M19 18l3 3.2' stroke='" BLUE "' " STROKE "/>"
#define ROWS "<rect x='2.5' y='3.5' width='15' height='16' " OUTLINE "/>"
#define ROW_LINES(D) "<path d='" D "' stroke='#8fa0b8' stroke-width='1'/>"
#define DISK                                     \
    "<path d='M3.5 3.5h14l3 3v14h-17z' " OUTLINE \
    "/>"                                         \
    "<rect x='7.5' y='3.5' width='8' height='5' fill='" BLUE "'/>"
#define TRIANGLE(D) \
    "<path d='" D "' fill='" BLUE "' stroke='" BLUE "' stroke-width='1' stroke-linejoin='round'/>"
#define BARS(X) "<path d='M" X " 5h4M" X " 9.5h7M" X " 14h10' stroke='#43536b' " STROKE "/>"
#define DARK "#43536b"
#define PALE "#dcebfa"
#define SAND "#f6d98c"
#define PEN(COLOR, D) "<path d='" D "' stroke='" COLOR "' " STROKE "/>"
#define THIN(COLOR, D) "<path d='" D "' fill='none' stroke='" COLOR "' stroke-width='1'/>"
#define TEXT_LINES(D) \
    "<path d='" D "' fill='none' stroke='" DARK "' stroke-width='1.8' stroke-linecap='round'/>"
#define BOX(X, Y, W, H) "<rect x='" X "' y='" Y "' width='" W "' height='" H "' " OUTLINE "/>"
#define FILLED(COLOR, X, Y, W, H) \
    "<rect x='" X "' y='" Y "' width='" W "' height='" H "' fill='" COLOR "' stroke='" DARK "'/>"

struct Drawing {
    unsigned id;
    const char* body;
};

// The pictures of commands, by the commands' numbers.
std::span<const Drawing> CommandDrawings();
// The number of the picture that shows the command.
unsigned ButtonPictureOf(unsigned command);
