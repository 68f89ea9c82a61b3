// What a rich text object shows: for each row one text with the row's values in its fields.
#pragma once

#include <array>
#include <map>
#include <utility>

#include "control/richtext/text_layout.h"

namespace control {

class RichText {
  public:
    enum Part { Detail, Header, Footer };
    static constexpr std::array kParts{Detail, Header, Footer};

    RichText(const ZVE_OBJECT& object, Placement& placement, Plan& plan, int width);

    // As people see and write it.
    richtext::Document text(Part part, long row) const;
    // Of the detail for that row alone, of header and footer for all. Values of fields aren't taken from it.
    void write(Part part, zve::RowId row, richtext::Document text);
    // Since the last question. Places that were known before are void.
    bool wasWritten() { return std::exchange(wasWritten_, false); }
    void forgetWritten() { written_.clear(); }
    void takeWritten(RichText& former) { written_ = std::move(former.written_); }

    zve::RowId idOf(long row) const;                                  // also of no row
    long rowOf(zve::RowId id) const { return placement_.rowOf(id); }  // 0: it is gone

    InnerReport* report(Part part, long row);

    // The column whose value people may type into the text; 0: there is none.
    int typedColumn(std::string_view field) const;

  private:
    class PartReport final : public InnerReport {
      public:
        int height(HDC dc, SIZE room) override;
        void place(HDC dc, POINT at, const Reach& reach, std::vector<Placed>& placed) override;
        RichText* richText = nullptr;
        Part part = Detail;
        long row = 0;

      private:
        std::vector<Placed> laid_;  // by height, which a placement always asks for before it places
    };
    struct Field {
        zve::Reference source;
        std::unique_ptr<zve::Evaluator> own;  // of a field that every text may have
        ZVE_RICHTEXTFIELD says;
        int width = 0;  // in twentieths of a point; 0: as wide as its text
        bool isTyped = false;
    };

    void addField(const ZVE_RICHTEXTFIELD& says, int units, const zve::Scope& scope);
    void addCommonField(std::string name, std::string_view expression, const zve::Scope& scope);
    const Field* find(std::string_view name) const;
    bool fill(richtext::Piece& piece, long row) const;  // false: its line goes if it says nothing else
    std::string valueOf(const Field& field, long row) const;

    Placement& placement_;
    const zve::Object& object_;
    LineMaker lines_;
    int width_;
    std::array<richtext::Document, 3> parts_;
    bool hasBands_;                                     // header and footer show
    std::map<std::string, Field, std::less<>> fields_;  // by their names in small letters
    std::map<zve::RowId, richtext::Document> written_;
    bool wasWritten_ = false;
    std::array<PartReport, 3> reports_;
};

}  // namespace control
