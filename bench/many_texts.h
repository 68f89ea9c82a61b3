#pragma once

#include <string>

// An object with texts in rows of ten.
inline std::string SourceWithTexts(int count) {
    std::string source =
        "release 9;\nzevoform(units=1 color=16777215 processing=0)\nheader(height=20 color=\"536870912\")\n"
        "summary(height=0)\nfooter(height=0)\ndetail(height=20100 color=\"536870912\")\n"
        "table(column=(type=char(20) name=name dbname=\"name\"))\n";
    for (int i = 0; i < count; ++i) {
        const std::string number = std::to_string(i), x = std::to_string(i % 10 * 100),
                          y = std::to_string(i / 10 * 20);
        source +=
            "text(band=detail alignment=\"0\" text=\"Text " + number + "\" border=\"0\" color=\"0\" x=\"" +
            x + "\" y=\"" + y + "\" height=\"18\" width=\"96\" name=t_" + number +
            " visible=\"1\" font.face=\"Arial\" font.height=\"-9\" font.weight=\"400\" font.family=\"2\""
            " font.pitch=\"2\" font.charset=\"0\" background.mode=\"1\" background.color=\"536870912\")\n";
    }
    return source;
}
