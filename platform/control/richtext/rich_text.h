// What a rich text object shows: for each row one text with the row's values in its fields.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <utility>

#include "control/richtext/text_layout.h"
#include "richtext/following.h"

namespace control {

class RichText {
  public:
    enum Part { Detail, Header, Footer };
    static constexpr std::array kParts{Detail, Header, Footer};

    RichText(const ZVE_OBJECT& object, Placement& placement, Plan& plan, int width);

    int width() const { return width_; }  // of the paper
    // As people see and write it.
    richtext::Document text(Part part, long row) const;
    // Of the detail for that row alone, of header and footer for all. Values of fields aren't taken from it.
    // True: it has followed the design since, and says more than that.
    bool write(Part part, zve::RowId row, richtext::Document text);
    void restore(Part part, zve::RowId row, richtext::Copy written);  // over what an object said then
    // Since the last question. Places that were known before are void.
    bool wasWritten() { return std::exchange(wasWritten_, false); }
    // Of the same rows, by another control or design. Texts follow what is changed in the design beside them.
    // Where both were changed, a row's text stays, and the header or footer is the design's.
    void reuseWritten(const RichText& former);
    // Whose texts lack something that the design says by now. Row 0: of an object without rows.
    std::vector<long> rowsBehind() const;
    // Of the same report: what the new design says like the former one stands as it stood.
    void reuseLaid(const RichText& former);
    // What was written, for rows that are there. Row 0: of an object without rows, or of header and footer.
    // `original`: what the design said there, as it is written down.
    using EachWritten =
        std::function<void(Part part, long row, const richtext::Document& text, const std::string& original)>;
    void eachWritten(const EachWritten& each) const;
    // Writing goes on while a file is saved: what was written by then is in it.
    unsigned writes() const { return writes_; }
    void saved(unsigned writes) { saved_ = writes; }
    bool hasUnsaved() const;

    zve::RowId idOf(long row) const;                                  // also of no row
    long rowOf(zve::RowId id) const { return placement_.rowOf(id); }  // 0: it is gone

    InnerReport* report(Part part, long row);
    // So that nobody waits when the row's text is asked for. False: there was nothing more to do.
    bool layOutMore(HDC dc, long row);

    // Lets a field say what it says for the row. False: its line goes if it says nothing else.
    bool fill(richtext::Piece& field, long row) const;
    // The column whose value people may type into the text; 0: there is none.
    int typedColumn(std::string_view field) const;

  private:
    class PartReport final : public InnerReport {
      public:
        int height(HDC dc, SIZE room) override;
        void place(HDC dc, POINT at, const Reach& reach, std::vector<Placed>& placed) override;
        int printedWidth() const override { return 0; }  // its lines end with the paper
        RichText* richText = nullptr;
        Part part = Detail;
        long row = 0;

      private:
        std::shared_ptr<const LineMaker::Text>
            text_;  // by height, which is always asked for before it places
    };
    struct Field {
        zve::Reference source;
        std::unique_ptr<zve::Evaluator> own;  // of a field that every text may have
        ZVE_RICHTEXTFIELD says;
        int width = 0;  // in twentieths of a point; 0: as wide as its text
        bool isTyped = false;
    };

    SharedText shownText(Part part, long row) const;
    std::shared_ptr<const richtext::Paragraph> filled(std::shared_ptr<const richtext::Paragraph> paragraph,
                                                      long row) const;  // null: its line goes
    std::shared_ptr<LineMaker::Text> laidText(Part part, long row);
    std::shared_ptr<LineMaker::Text> laidLetter(long row);
    void addField(const ZVE_RICHTEXTFIELD& says, int units, const zve::Scope& scope);
    void addCommonField(std::string name, std::string_view expression, const zve::Scope& scope);
    const Field* find(std::string_view name) const;
    std::string valueOf(const Field& field, long row) const;

    // Rows that were forgotten had ids that others have now.
    using WrittenKey = std::pair<unsigned, zve::RowId>;
    WrittenKey keyOf(zve::RowId row) const { return {placement_.resets(), row}; }
    std::optional<long> rowOf(const WrittenKey& key) const;  // as eachWritten; none: it is gone
    using SharedDocument = std::shared_ptr<const richtext::Document>;
    struct Written {
        SharedDocument text;      // as the person left it
        SharedDocument original;  // the design's then, as far as it held here
        SharedDocument shown;     // with what the design says by now
        SharedDocument followed;  // the design's, as far as that has it
        unsigned write = 0;       // the number of the last one
    };
    void follow(Written& written) const;
    void followBand(Part part, richtext::Copy written, unsigned write);

    Placement& placement_;
    const zve::Object& object_;
    std::shared_ptr<LineMaker> lines_;
    int width_;
    std::array<std::string, 3> designed_;  // as the object says
    std::array<SharedDocument, 3> parts_;
    std::array<unsigned, 3> partWrites_{};
    bool hasBands_;                                     // header and footer show
    std::map<std::string, Field, std::less<>> fields_;  // by their names in small letters
    std::map<WrittenKey, Written> written_;
    unsigned writes_ = 0, saved_ = 0;
    bool wasWritten_ = false;
    std::vector<std::shared_ptr<LineMaker::Text>> laid_;  // the one that was asked for last comes first
    struct Asked {
        long row = 0;
        unsigned changes = 0;  // of the rows, by then
        std::shared_ptr<LineMaker::Text> text{};
    };
    Asked asked_;  // outside pages
    std::array<PartReport, 3> reports_;
};

}  // namespace control
