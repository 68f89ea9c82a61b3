// Reports made from their source, without a window, and what stands on their pages.
#pragma once

#include <gtest/gtest.h>

#include "control/report.h"
#include "win32/win32.h"

inline constexpr const char* kPlace =
    " x=\"0\" width=\"150\" height=\"16\" font.face=\"Arial\" font.height=\"-9\" ";

class Layout : public testing::Test {
  protected:
    ~Layout() override { ReleaseDC(nullptr, dc); }

    static control::Report::Object compiled(const std::string& source) {
        return control::Report::Object(
            zveCompile("release 9;\r\nzevoform(units=1 print.paper.size=9)\r\n" + source));
    }

    std::vector<std::vector<control::Placed>> pagesOf(control::Report& report) const {
        EXPECT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        std::vector<std::vector<control::Placed>> pages;
        for (long page = 0; page < report.pages.count(); ++page) {
            control::PageContents contents;
            report.pages.place(dc, page, 1, contents);
            std::erase_if(contents.rows, [](const control::Placed& one) { return !one.item; });
            pages.push_back(std::move(contents.rows));
        }
        return pages;
    }

    const HDC dc = GetDC(nullptr);
};
