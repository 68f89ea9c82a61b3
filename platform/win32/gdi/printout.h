// Printing: the pages of one document, drawn by vectors.
#pragma once

#include <QImage>
#include <QPainter>
#include <QPrinter>
#include <map>
#include <memory>

#include "win32/gdi/canvas.h"

namespace win32 {

class Printout final : public Canvas {
  public:
    explicit Printout(std::unique_ptr<QPrinter> printer);
    ~Printout() override;

    int caps(int index) const;
    QPrinter& printer() { return *printer_; }
    const std::string& file() const { return file_; }  // empty for paper, and where nobody chose one yet

    bool startDocument(const QString& name, const std::string& file);
    bool startPage();
    bool endPage();
    bool endDocument();
    void abort();

    QRect area() const override;
    void setClip(const QRegion& clip) override;
    void fill(const RECT& rect, const Brush& brush, const DrawState& state) override;
    void box(const RECT& rect, SIZE corner, const DrawState& state) override;
    void arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) override;
    void line(std::span<const POINT> points, const DrawState& state) override;
    void polygon(std::span<const POINT> points, const DrawState& state) override;
    void smooth(const QPainterPath& path, const QColor& color) override;
    void text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) override;
    void spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) override;
    void copy(const RECT& target, const Raster& source, POINT from, DWORD operation) override;
    void picture(const RECT& target, const RasterPointer& source) override;

  private:
    enum class Stage { Idle, Document, Page };

    QRect printable() const;
    // The pages become a file of our own first: until it is whole, what had the name stays.
    bool handOver() const;
    // Whether there is a page to draw on.
    bool prepare(const DrawState& state);
    void showClip(const QRegion& clip);
    void fillPath(const QPainterPath& path, const Brush& brush, const DrawState& state);
    void hatch(const QRectF& area, const Brush& brush);
    void drawShape(const QPainterPath& path, const DrawState& state);
    // They may stand closer than usual, at that part of their distance.
    void letters(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state,
                 double spacing);
    QPen penOf(const Pen& pen) const;
    QRectF inside(const RECT& rect, const Pen& pen) const;

    std::unique_ptr<QPrinter> printer_;
    std::string file_;
    // Files hold a picture once, on however many pages it stands: they know it by its image.
    std::map<std::weak_ptr<Raster>, QImage, std::owner_less<>> images_;
    QPainter painter_;
    QRegion clip_;
    QRegion shownClip_;  // as the painter has it
    FontPointer shownFont_;
    Stage stage_ = Stage::Idle;
    int pages_ = 0;
};

}  // namespace win32
