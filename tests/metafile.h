// Windows metafiles, put together record by record.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

class MadeMetafile {
  public:
    // Parameters stand as in files: the last one of a call comes first, and colours take two words.
    MadeMetafile& add(unsigned function, std::initializer_list<int> words, std::string_view bytes = {}) {
        constexpr std::size_t kWordsBefore = 3;
        const std::size_t length = kWordsBefore + words.size() + (bytes.size() + 1) / 2;
        append(static_cast<int>(length));
        append(static_cast<int>(length >> 16));
        append(static_cast<int>(function));
        for (const int word : words) append(word);
        records_.append(bytes).append(bytes.size() % 2, '\0');
        return *this;
    }
    MadeMetafile& add(const MadeMetafile& others) {
        records_ += others.records_;
        return *this;
    }

    std::string plain() const {
        return Words({1, 9, 0x300, 0, 0, 99, 0, 0, 0}) + records_ + Words({3, 0, 0});
    }
    std::string placeable(int width, int height, int unitsPerInch = 96) const {
        return Words({0xCDD7, 0x9AC6, 0, 0, 0, width, height, unitsPerInch, 0, 0, 0}) + plain();
    }

    static std::string Words(std::initializer_list<int> words) {
        std::string bytes;
        for (const int word : words) {
            bytes += static_cast<char>(word);
            bytes += static_cast<char>(word >> 8);
        }
        return bytes;
    }
    // Of sixteen million colours; `pixels` has its rows from below, each of whole double words.
    static std::string Bitmap(int width, int height, std::string_view pixels) {
        return Words({40, 0, width, 0, height, 0, 1, 24, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}).append(pixels);
    }

  private:
    void append(int word) { records_ += Words({word}); }

    std::string records_;
};

namespace metafile {

constexpr int kRed[] = {0x00FF, 0};

inline MadeMetafile Pen(int style, int width, int low = 0, int high = 0) {
    return MadeMetafile().add(0x02FA, {style, width, 0, low, high});
}
inline MadeMetafile Brush(int style, int low, int high, int hatch = 0) {
    return MadeMetafile().add(0x02FC, {style, low, high, hatch});
}
inline MadeMetafile Select(int object) {
    return MadeMetafile().add(0x012D, {object});
}
inline MadeMetafile Font(int height, int angle, std::string_view face) {
    const int turned = angle * 10;
    return MadeMetafile().add(0x02FB, {height, 0, turned, turned, 700, 0, 0, 0, 0}, std::string(face) + '\0');
}
inline MadeMetafile Text(int x, int y, std::string_view text) {
    const std::string padded = std::string(text) + (text.size() % 2 ? std::string(1, '\0') : "");
    return MadeMetafile().add(0x0521, {static_cast<int>(text.size())}, padded + MadeMetafile::Words({y, x}));
}

// 400 by 300 units that show what records can do.
inline MadeMetafile Everything() {
    // Blue, green; red, white. Each row ends at a double word.
    constexpr std::string_view kFour("\0\0\xFF\xFF\xFF\xFF\0\0\xFF\0\0\0\xFF\0\0\0", 16);
    const std::string four = MadeMetafile::Bitmap(2, 2, kFour);
    MadeMetafile all;
    all.add(0x0103, {8}).add(0x020B, {0, 0}).add(0x020C, {300, 400});
    all.add(0x0102, {1}).add(0x001E, {});
    all.add(Pen(0, 0)).add(Pen(5, 0)).add(Pen(0, 6, 0x0080, 0x0000)).add(Pen(2, 0, 0, 0x00FF));  // 0-3
    all.add(Brush(0, 0xC080, 0x00FF)).add(Brush(2, 0x8000, 0, 5)).add(Brush(1, 0, 0));           // 4-6
    all.add(0x0142, {5, 0}, four);                                                               // 7
    all.add(Font(-20, 0, "Arial")).add(Font(-16, 30, "Times New Roman"));                        // 8, 9
    all.add(Select(1)).add(Select(4)).add(0x041B, {300, 400, 0, 0});
    all.add(Select(0)).add(Select(5)).add(0x041B, {70, 90, 10, 10});
    all.add(Select(7)).add(0x061C, {20, 20, 70, 190, 10, 110});
    all.add(Select(2)).add(Select(6)).add(0x0418, {70, 290, 10, 210});
    all.add(Select(3)).add(0x0325, {4, 310, 10, 390, 20, 310, 40, 390, 70});
    all.add(Select(0)).add(Brush(0, 0x00FF, 0)).add(Select(10));
    all.add(0x0324, {5, 50, 90, 80, 170, 10, 120, 90, 120, 20, 170});
    all.add(0x0106, {2}).add(0x0324, {5, 150, 90, 180, 170, 110, 120, 190, 120, 120, 170});
    all.add(0x0538, {2, 4, 4, 210, 90, 290, 90, 290, 170, 210, 170, 230, 110, 230, 150, 270, 150, 270, 110});
    all.add(0x0817, {130, 390, 130, 310, 170, 390, 90, 310});
    all.add(0x081A, {90, 350, 130, 390, 170, 390, 90, 310});
    all.add(0x0830, {170, 350, 130, 310, 170, 390, 90, 310});
    all.add(Select(8))
        .add(0x0209, {0, 0x00FF})
        .add(Text(10, 180,
                  "Gr\xFC\xDF"
                  "e"));
    all.add(0x0A32, {210, 10, 4, 0}, "wide" + MadeMetafile::Words({30, 30, 30, 30}));
    all.add(Select(9)).add(0x012E, {24}).add(Text(130, 250, "turned")).add(0x012E, {0});
    all.add(0x0F43, {0x0020, 0x00CC, 0, 2, 2, 0, 0, 60, 60, 190, 210}, four);
    all.add(0x0B41, {0x0020, 0x00CC, 2, 2, 0, 0, 60, -60, 190, 350}, four);
    all.add(0x0416, {250, 390, 200, 360}).add(0x061D, {0x0021, 0x00F0, 100, 100, 180, 300});
    all.add(0x0127, {-1}).add(0x0214, {280, 10}).add(0x0213, {280, 390});
    all.add(0x041F, {0, 0, 290, 200});
    return all;
}

}  // namespace metafile
