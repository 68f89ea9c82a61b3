// What the person does with the rows.
#include <QApplication>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>
#include <QToolTip>
#include <algorithm>

#include "host/frame.h"
#include "host/frame/status_bar.h"
#include "host/propertyview/property_grid.h"
#include "host/propertyview/row_painter.h"
#include "host/propertyview/value_dialogs.h"
#include "host/propertyview/value_text.h"
#include "win32/core/window_object.h"

namespace host {

constexpr int kGrip = 3;

// ---- Changes ----

void PropertyGrid::acceptValue(const EntryPointer& entry, const std::string& value) {
    const std::shared_ptr<Selection> selection = selection_;
    if (!selection || !entry->canBeEdited() || !selection->list().holds(*entry)) return;
    selection->setValue(entry, value);
}

void PropertyGrid::refuse(const EntryPointer&, const QString& problem) {
    ShowStatusMessage(problem.toStdString(), KXMSG_ERROR);
}

void PropertyGrid::toggle(const EntryPointer& entry) {
    const std::string present = entry->GetValue();
    const bool on = entry->isMixed() || !IsTrue(entry->field(), present);
    acceptValue(entry, FlagValue(entry->field(), present, on));
}

void PropertyGrid::chooseNext(const EntryPointer& entry) {
    const std::vector<FieldChoice>& choices = entry->field().choices;
    if (entry->field().kind != FieldKind::Choice || choices.empty()) return;
    const FieldChoice* present = ChoiceOf(entry->field(), entry->GetValue());
    const std::size_t next = present ? static_cast<std::size_t>(present - choices.data()) + 1 : 0;
    acceptValue(entry, std::string(choices[next % choices.size()].value));
}

void PropertyGrid::press(const EntryPointer& entry) {
    const std::shared_ptr<Selection> selection = selection_;
    if (!selection || !entry->IsEnabled()) return;
    KX_ENTRYBUTTON button;
    button.owner = win32::WindowOfWidget(this);
    const QPointer<PropertyGrid> alive = this;
    selection->pressButton(entry, button);
    if (alive && button.newValue) selection->setValue(entry, *button.newValue);
}

void PropertyGrid::editFont(const EntryPointer& entry) {
    const std::shared_ptr<Selection> selection = selection_;
    std::vector<EntryPointer> font;
    for (const PropertyList::Group& group : selection->list().groups())
        for (const EntryPointer& row : group.entries)
            if (row->field().fontPart != FontPart::None && row->field().group == entry->field().group &&
                row->field().fontSet == entry->field().fontSet)
                font.push_back(row);
    selection->setValues(EditFont(this, font));
}

void PropertyGrid::openDialog(const EntryPointer& entry) {
    finishEditing();
    const std::shared_ptr<Selection> selection = selection_;
    if (!selection) return;
    const Descriptor& field = entry->field();
    const QPointer<PropertyGrid> alive = this;
    std::optional<std::string> value;
    if (field.fontPart == FontPart::Face) return editFont(entry);
    const bool isOwners = field.kind == FieldKind::Dialog || field.kind == FieldKind::Object;
    if (isOwners || entry->hasOwnDialog()) return press(entry);
    if (field.kind == FieldKind::File) {
        value = ChooseFile(this, *entry);
    } else if (field.kind == FieldKind::Grid) {
        const auto press = [&](int row, int column) {
            KX_ENTRYBUTTON button{win32::WindowOfWidget(this), row, column, {}};
            selection->pressButton(entry, button);
            return button.newValue;
        };
        return EditGrid(this, *entry, press, [&](const std::string& edited) {
            return !selection->list().holds(*entry) || selection->setValue(entry, edited);
        });
    } else {
        value = EditText(this, *entry);
    }
    if (alive && value) acceptValue(entry, *value);
}

void PropertyGrid::editExpression(const EntryPointer& entry) {
    finishEditing();
    const std::shared_ptr<Selection> selection = selection_;
    if (selection && entry->canEditExpression()) selection->editExpression(entry);
}

// ---- Keys ----

bool PropertyGrid::handleKey(const QKeyEvent& event) {
    const int page = std::max(1, viewport()->height() / rowHeight() - 1);
    const int last = static_cast<int>(rows().size()) - 1;
    const bool control = event.modifiers() & Qt::ControlModifier;
    if (event.modifiers() & Qt::AltModifier) return false;
    switch (event.key()) {
        case Qt::Key_Up:
            return !control && (moveBy(-1), true);
        case Qt::Key_Down:
            return !control && (moveBy(1), true);
        case Qt::Key_PageUp:
            chooseNear(current_ - page, 1);
            return true;
        case Qt::Key_PageDown:
            chooseNear(current_ + page, -1);
            return true;
        case Qt::Key_Home:
            if (control) chooseNear(0, 1);
            return control;
        case Qt::Key_End:
            if (control) chooseNear(last, -1);
            return control;
        case Qt::Key_Return:
        case Qt::Key_Enter:
            finishEditing();
            if (editor_) editor_->selectAnew();
            return editor_ != nullptr;
        case Qt::Key_Escape:
            return editor_ && editor_->revert();
        case Qt::Key_F1:
            if (const Row* row = current(); row && row->entry)
                if (const int topic = std::atoi(row->entry->field().help.c_str()))
                    kxsysShowHelpTopic(kxsysGetApp(), topic);
            return true;
        default:
            return false;
    }
}

void PropertyGrid::keyPressEvent(QKeyEvent* event) {
    if (handleKey(*event)) return;
    const Row* found = current();
    if (!found) return event->ignore();
    const Row row = *found;
    const int key = event->key();
    const bool acts = key == Qt::Key_Space || key == Qt::Key_Return || key == Qt::Key_Enter;
    if (row.isHead()) {
        if (key == Qt::Key_Left || key == Qt::Key_Right || acts)
            fold(row.group, acts ? !folded_.contains(row.group) : key == Qt::Key_Left);
        else
            event->ignore();
    } else if (acts && row.entry->field().kind == FieldKind::Flag) {
        toggle(row.entry);
    } else if (acts && row.entry->field().kind == FieldKind::Command) {
        press(row.entry);
    } else {
        event->ignore();
    }
}

// Tab goes from value to value and leaves behind the last one.
bool PropertyGrid::focusNextPrevChild(bool next) {
    const int step = next ? 1 : -1;
    for (int i = current_ + step; i >= 0 && i < static_cast<int>(rows().size()); i += step) {
        const Row& row = rows_[static_cast<std::size_t>(i)];
        if (row.isHead() || !row.canBeInHand()) continue;
        choose(i);
        return true;
    }
    return QAbstractScrollArea::focusNextPrevChild(next);
}

// ---- Mouse ----

void PropertyGrid::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint point = event->pos();
    const int index = rowAt(point);
    if (index < 0) return finishEditing();
    const Row row = rows_[static_cast<std::size_t>(index)];
    movingSplit_ = !row.isHead() && std::abs(point.x() - columns().split) <= kGrip;
    if (movingSplit_ || !row.canBeInHand()) return;
    choose(index);
    if (const Row* now = current(); now && now->key() == row.key()) click(*now, point);
}

void PropertyGrid::click(Row row, QPoint point) {
    const auto [split, end] = columns();
    if (row.isHead()) {
        if (point.x() < kIndent) fold(row.group, !folded_.contains(row.group));
        return;
    }
    const FieldKind kind = row.entry->field().kind;
    if (point.x() >= end && row.entry->field().takesExpression)
        editExpression(row.entry);
    else if (point.x() > split && kind == FieldKind::Flag)
        toggle(row.entry);
    else if (point.x() > split && kind == FieldKind::Command)
        press(row.entry);
}

void PropertyGrid::mouseMoveEvent(QMouseEvent* event) {
    if (movingSplit_) {
        hasOwnSplit_ = true;
        nameShare_ = std::clamp(event->pos().x() / double(std::max(1, viewport()->width())), 0.1, 0.9);
        placeEditor();
        viewport()->update();
        return;
    }
    const int index = rowAt(event->pos());
    const bool grip = index >= 0 && !rows_[static_cast<std::size_t>(index)].isHead() &&
                      std::abs(event->pos().x() - columns().split) <= kGrip;
    viewport()->setCursor(grip ? Qt::SplitHCursor : Qt::ArrowCursor);
}

void PropertyGrid::mouseReleaseEvent(QMouseEvent*) {
    movingSplit_ = false;
}

void PropertyGrid::mouseDoubleClickEvent(QMouseEvent* event) {
    const int index = rowAt(event->pos());
    if (index < 0) return;
    const Row row = rows_[static_cast<std::size_t>(index)];
    if (row.isHead() && event->pos().x() >= kIndent)
        fold(row.group, !folded_.contains(row.group));
    else if (row.isHead() || event->pos().x() > columns().split)
        mousePressEvent(event);
    else if (row.canBeInHand())
        row.entry->field().kind == FieldKind::Flag ? toggle(row.entry) : chooseNext(row.entry);
}

// Texts that are cut off, and what an expression says.
QString PropertyGrid::hintAt(QPoint point) {
    const int index = rowAt(point);
    if (index < 0 || !rows_[static_cast<std::size_t>(index)].entry) return {};
    const EntryPointer entry = rows_[static_cast<std::size_t>(index)].entry;
    const auto [split, end] = columns();
    if (point.x() >= end && entry->field().takesExpression) {
        if (entry->hasExpression()) return QString::fromStdString(entry->expression());
        return entry->canEditExpression() ? tr("Set an expression") : QString();
    }
    const bool name = point.x() < split;
    const QString text =
        name ? QString::fromStdString(entry->label()) : ShownText(entry->field(), entry->GetValue());
    const int start = name ? kIndent : split + PictureWidth(*entry, rowHeight());
    const int room = (name ? split : viewport()->width() - SignWidth(*entry)) - start - 2 * kTextMargin;
    return fontMetrics().horizontalAdvance(text) > room ? text : QString();
}

bool PropertyGrid::viewportEvent(QEvent* event) {
    if (event->type() != QEvent::ToolTip) return QAbstractScrollArea::viewportEvent(event);
    const auto* help = static_cast<QHelpEvent*>(event);
    QToolTip::showText(help->globalPos(), hintAt(help->pos()), viewport());
    return true;
}

}  // namespace host
