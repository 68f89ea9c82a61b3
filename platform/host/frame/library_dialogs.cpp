#include "host/library_dialogs.h"

#include <QApplication>
#include <QDateTime>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFileInfo>
#include <QGridLayout>
#include <QHBoxLayout>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRegularExpression>
#include <QScreen>
#include <QSplitter>
#include <QStyledItemDelegate>
#include <QTreeWidget>
#include <algorithm>
#include <filesystem>

#include "host/frame/opened_objects.h"
#include "host/look/glyphs.h"
#include "host/look/spelled_list.h"
#include "runtime/files/extension.h"
#include "runtime/library/library.h"
#include "win32/choosers/ask.h"
#include "win32/core/window_object.h"

namespace {

constexpr int kPathRole = Qt::UserRole;
constexpr std::string_view kSource = ".srz";

// Where the person opened or saved an object last: among his own or in a library that he joined. The samples
// open by themselves. Empty: nowhere yet.
std::string LibraryInUse() {
    std::vector<std::string> libraries = kxlibJoinedLibraries();
    const std::vector<std::string> searched = kxvmLibListOfObjects();
    if (!searched.empty()) libraries.push_back(searched.front());
    for (const std::string& name : host::RecentObjects())
        if (const auto entry = kxvmLibSplitName(name);
            entry && std::ranges::find(libraries, entry->library) != libraries.end())
            return entry->library;
    return {};
}

// Rows stay chosen in a list that has lost the keys, but pale.
class ChosenRows final : public QStyledItemDelegate {
  public:
    using QStyledItemDelegate::QStyledItemDelegate;

  protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        if (!option->widget || option->widget->hasFocus()) return;
        QPalette& colors = option->palette;
        colors.setColor(QPalette::Highlight, colors.color(QPalette::Mid));
        colors.setColor(QPalette::HighlightedText, colors.color(QPalette::Text));
    }
};

using ObjectList = host::SpelledList<QTreeWidget>;

// Libraries at the left, the objects of the chosen one at the right.
class LibraryBrowser final : public QSplitter {
  public:
    explicit LibraryBrowser(QWidget* parent)
        : QSplitter(parent), libraries_(new QListWidget(this)), objects_(new ObjectList(this)) {
        libraries_->setItemDelegate(new ChosenRows(libraries_));
        objects_->setItemDelegate(new ChosenRows(objects_));
        objects_->setRootIsDecorated(false);
        objects_->setAlternatingRowColors(true);
        objects_->setHeaderLabels({tr("Name"), tr("Comment"), tr("Modified")});
        objects_->header()->setStretchLastSection(false);
        objects_->header()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
        objects_->header()->setSectionResizeMode(1, QHeaderView::Stretch);
        objects_->header()->setSectionResizeMode(2, QHeaderView::ResizeToContents);
        setStretchFactor(1, 1);
        setSizes({220, 560});
        setChildrenCollapsible(false);
        connect(libraries_, &QListWidget::currentRowChanged, this, [this] { listObjects(); });
        for (const std::string& path : kxvmLibListGet()) addLibrary(QString::fromStdString(path));
        libraries_->setCurrentRow(0);
        if (const std::string library = LibraryInUse(); !library.empty()) chooseLibrary(library);
    }

    QListWidget* libraries() const { return libraries_; }
    QTreeWidget* objects() const { return objects_; }

    std::string library() const {
        const QListWidgetItem* item = libraries_->currentItem();
        return item ? item->data(kPathRole).toString().toStdString() : std::string();
    }

    std::string object() const {
        const QTreeWidgetItem* item = objects_->currentItem();
        return item && !item->isHidden() && !item->isDisabled() ? item->text(0).toStdString() : std::string();
    }

    // Null when the library has none of that name.
    void choose(const QString& name) {
        objects_->setCurrentItem(objects_->findItems(name, Qt::MatchFixedString).value(0));
    }

    // Also one that isn't among the program's own.
    void chooseLibrary(const std::string& path) {
        const auto isAt = [&](int row) {
            return libraries_->item(row)->data(kPathRole).toString().toStdString() == path;
        };
        int row = 0;
        while (row < libraries_->count() && !isAt(row)) ++row;
        if (row == libraries_->count()) addLibrary(QString::fromStdString(path));
        libraries_->setCurrentRow(row);
    }

    // The next one is chosen where that was which is gone.
    void listAgain() {
        const int row = objects_->indexOfTopLevelItem(objects_->currentItem());
        listObjects();
        objects_->setCurrentItem(objects_->topLevelItem(std::min(row, objects_->topLevelItemCount() - 1)));
    }

    void chooseFirstWithObjects() {
        for (int row = 0; row < libraries_->count() && object().empty(); ++row)
            libraries_->setCurrentRow(row);
        if (object().empty()) libraries_->setCurrentRow(0);
    }

    void showOnly(const QString& text) {
        QTreeWidgetItem* first = nullptr;
        for (int i = 0; i < objects_->topLevelItemCount(); ++i) {
            QTreeWidgetItem* item = objects_->topLevelItem(i);
            const bool fits = item->text(0).contains(text, Qt::CaseInsensitive) ||
                              item->text(1).contains(text, Qt::CaseInsensitive);
            item->setHidden(!fits);
            if (fits && !first) first = item;
        }
        if (!objects_->currentItem() || objects_->currentItem()->isHidden()) objects_->setCurrentItem(first);
    }

  private:
    void addLibrary(const QString& path) {
        auto* item =
            new QListWidgetItem(host::GlyphIcon(host::Glyph::Library), QFileInfo(path).completeBaseName());
        item->setData(kPathRole, path);
        item->setToolTip(path);
        libraries_->addItem(item);
    }

    void listObjects() {
        objects_->clear();
        std::string problem;
        const KX_LIBRARYPTR library = kxvmLibOpen(this->library(), &problem);
        if (!library) return tell(problem);
        for (const KX_LIBENTRYINFO& entry : kxvmLibEnumEntries(*library, kSource)) {
            const QString name =
                QString::fromStdString(entry.name.substr(0, entry.name.size() - kSource.size()));
            const QString time =
                locale().toString(QDateTime::fromMSecsSinceEpoch(entry.time), QLocale::ShortFormat);
            auto* item = new QTreeWidgetItem(objects_, {name, QString::fromStdString(entry.comment), time});
            item->setIcon(0, host::GlyphIcon(host::Glyph::Object));
            item->setToolTip(1, item->text(1));
        }
        objects_->setCurrentItem(objects_->topLevelItem(0));
        tell(kxvmLibErrorText(*library));
    }

    // Stands in the list, behind what could be read.
    void tell(const std::string& problem) {
        if (problem.empty()) return;
        auto* item = new QTreeWidgetItem(objects_, {QString::fromStdString(problem)});
        item->setFlags(Qt::NoItemFlags);
        item->setFirstColumnSpanned(true);
    }

    QListWidget* libraries_;
    QTreeWidget* objects_;
};

class EntryDialog : public QDialog {
  public:
    EntryDialog(QWidget* parent, const QString& title, const QString& confirm)
        : QDialog(parent),
          browser_(new LibraryBrowser(this)),
          buttons_(new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this)),
          table_(new QGridLayout(this)) {
        setWindowTitle(title);
        buttons_->button(QDialogButtonBox::Ok)->setText(confirm);
        connect(buttons_, &QDialogButtonBox::accepted, this, &QDialog::accept);
        connect(buttons_, &QDialogButtonBox::rejected, this, &QDialog::reject);
        resize(QSize(fontMetrics().averageCharWidth() * 120, fontMetrics().height() * 28)
                   .boundedTo(screen()->availableSize() * 9 / 10));
    }

  protected:
    void addField(int row, const QString& name, QWidget* field) {
        auto* label = new QLabel(name, this);
        label->setBuddy(field);
        table_->addWidget(label, row, 0);
        table_->addWidget(field, row, 1);
    }
    void allow(bool allowed) { buttons_->button(QDialogButtonBox::Ok)->setEnabled(allowed); }

    LibraryBrowser* browser_;
    QDialogButtonBox* buttons_;
    QGridLayout* table_;
};

class SelectDialog final : public EntryDialog {
  public:
    explicit SelectDialog(QWidget* parent)
        : EntryDialog(parent, tr("Open"), tr("&Open")), search_(new QLineEdit(this)) {
        search_->setClearButtonEnabled(true);
        addField(0, tr("&Find:"), search_);
        table_->addWidget(browser_, 1, 0, 1, 2);
        table_->addWidget(buttons_, 2, 0, 1, 2);
        QPushButton* files = buttons_->addButton(tr("&Browse Files..."), QDialogButtonBox::ActionRole);
        connect(files, &QPushButton::clicked, this, [this] { chooseFile(); });
        connect(search_, &QLineEdit::textChanged, browser_, &LibraryBrowser::showOnly);
        connect(browser_->libraries(), &QListWidget::currentRowChanged, this,
                [this] { browser_->showOnly(search_->text()); });
        connect(browser_->objects(), &QTreeWidget::currentItemChanged, this,
                [this] { allow(!browser_->object().empty()); });
        connect(browser_->objects(), &QTreeWidget::itemDoubleClicked, this, &QDialog::accept);
        browser_->chooseFirstWithObjects();
        allow(!browser_->object().empty());
        browser_->objects()->setFocus();
    }

    PZV_OPENREQUEST choice() const {
        PZV_OPENREQUEST request;
        request.path = file_.isEmpty() ? browser_->library() : file_.toStdString();
        if (file_.isEmpty()) request.entryName = browser_->object();
        return request;
    }

  private:
    void chooseFile() {
        OPENFILENAME request;
        request.hwndOwner = win32::WindowOfWidget(this);
        request.lpstrTitle = "Open File";
        request.lpstrFilter = "Zevoform objects and libraries\t*.qrf;*.srz;*.kxl\tAll files\t*\t";
        request.Flags = OFN_FILEMUSTEXIST;
        if (!GetOpenFileName(&request)) return;
        std::string reason;
        if (kxvmLibOpen(request.lpstrFile, &reason)) return showLibrary(request.lpstrFile);
        if (kxvmHasExtension(request.lpstrFile, ".kxl")) {
            MessageBox(request.hwndOwner, "Unable to open library '" + request.lpstrFile + "'.\n" + reason,
                       windowTitle().toStdString(), MB_ICONEXCLAMATION);
            return;
        }
        file_ = QString::fromStdString(request.lpstrFile);
        accept();
    }

    void showLibrary(const std::string& path) {
        kxlibJoinLibrary(path);
        search_->clear();
        browser_->chooseLibrary(path);
        browser_->objects()->setFocus();
    }

    QLineEdit* search_;
    QString file_;
};

class SaveDialog final : public EntryDialog {
  public:
    SaveDialog(QWidget* parent, const KX_SAVECHOICE& start)
        : EntryDialog(parent, tr("Save"), tr("&Save")),
          name_(new QLineEdit(QString::fromStdString(start.entryName), this)),
          comment_(new QLineEdit(QString::fromStdString(start.comment), this)),
          hint_(new QLabel(this)) {
        constexpr int kLongestName = 40;
        constexpr int kLongestComment = 255;
        name_->setMaxLength(kLongestName);
        comment_->setMaxLength(kLongestComment);
        table_->addWidget(browser_, 0, 0, 1, 2);
        addField(1, tr("&Name:"), name_);
        addField(2, tr("&Comment:"), comment_);
        auto* bottom = new QHBoxLayout;
        bottom->addWidget(hint_, 1);
        bottom->addWidget(buttons_);
        table_->addLayout(bottom, 3, 0, 1, 2);
        setTabOrder(browser_->objects(), name_);
        setTabOrder(name_, comment_);
        setTabOrder(comment_, buttons_);
        if (!start.library.empty()) browser_->chooseLibrary(start.library);
        connect(name_, &QLineEdit::textChanged, this, [this] { check(); });
        connect(browser_->libraries(), &QListWidget::currentRowChanged, this, [this] { check(); });
        connect(browser_->objects(), &QTreeWidget::currentItemChanged, this,
                [this](const QTreeWidgetItem* item) {
                    if (!item || !browser_->objects()->hasFocus()) return;  // nobody chose it there
                    name_->setText(item->text(0));
                    comment_->setText(item->text(1));
                });
        if (start.isInFile) {
            QPushButton* files = buttons_->addButton(tr("&Browse Files..."), QDialogButtonBox::ActionRole);
            connect(files, &QPushButton::clicked, this, [this] {
                goesIntoFile_ = true;
                EntryDialog::accept();
            });
        }
        check();
        name_->setFocus();
        name_->selectAll();
        original_ = start;
    }

    KX_SAVECHOICE choice() const {
        if (goesIntoFile_) return {{}, {}, {}, true};
        return {name_->text().trimmed().toStdString(), browser_->library(), comment_->text().toStdString()};
    }

    void accept() override {
        const KX_SAVECHOICE chosen = choice();
        const KX_LIBRARYPTR library = kxvmLibOpen(chosen.library);
        const bool isOther = chosen.entryName != original_.entryName || chosen.library != original_.library;
        const bool replaces =
            isOther && library && kxvmLibEntryInfo(*library, chosen.entryName + std::string(kSource));
        if (!replaces || mayReplace()) EntryDialog::accept();
    }

  private:
    bool mayReplace() {
        const QString question = tr("'%1' exists already. Replace it?").arg(name_->text().trimmed());
        return MessageBox(win32::WindowOfWidget(this), question.toStdString(), windowTitle().toStdString(),
                          MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
    }

    // Brackets and dots part the pieces of a full name.
    void check() {
        const QString name = name_->text().trimmed();
        const QRegularExpressionMatch wrong =
            QRegularExpression(QStringLiteral("[().\\\\/~\"']")).match(name);
        hint_->setText(wrong.hasMatch() ? tr("A name can't have a  %1  in it.").arg(wrong.captured())
                                        : QString());
        browser_->choose(name);  // which a save replaces
        allow(!name.isEmpty() && !wrong.hasMatch() && !browser_->library().empty());
    }

    QLineEdit* name_;
    QLineEdit* comment_;
    QLabel* hint_;  // why the name can't be taken
    bool goesIntoFile_ = false;
    KX_SAVECHOICE original_;
};

class DeleteDialog final : public EntryDialog {
  public:
    explicit DeleteDialog(QWidget* parent) : EntryDialog(parent, tr("Delete"), tr("&Delete...")) {
        table_->addWidget(browser_, 0, 0);
        table_->addWidget(buttons_, 1, 0);
        buttons_->button(QDialogButtonBox::Cancel)->setText(tr("Close"));
        const auto check = [this] { allow(!browser_->object().empty()); };
        connect(browser_->objects(), &QTreeWidget::currentItemChanged, this, check);
        browser_->libraries()->setCurrentRow(0);  // the person's own
        browser_->chooseFirstWithObjects();
        check();
        browser_->objects()->setFocus();
    }

    // It stays open for the next one.
    void accept() override {
        const std::string name = browser_->object(), path = browser_->library();
        const std::string question =
            tr("Delete '%1' for good?").arg(QString::fromStdString(name)).toStdString();
        if (name.empty() || tell(question, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES) return;
        std::string reason;
        const KX_LIBRARYPTR library = kxvmLibOpen(path, &reason);
        if (library && !kxvmLibObjectDelete(*library, name)) reason = kxvmLibErrorText(*library);
        browser_->listAgain();
        if (reason.empty())
            host::ForgetRecentObject(kxvmLibJoinName(path, name));
        else
            tell("Unable to delete '" + name + "'.\n" + reason, MB_ICONEXCLAMATION);
    }

  private:
    int tell(const std::string& text, UINT kind) {
        return MessageBox(win32::WindowOfWidget(this), text, windowTitle().toStdString(), kind);
    }
};

}  // namespace

void kxlibDeleteEntryDialog(HWND owner) {
    win32::Ask(new DeleteDialog(win32::ClientWidget(owner)), [](const DeleteDialog&) { return true; });
}

std::optional<PZV_OPENREQUEST> kxlibSelectEntryDialog(KX_APPRECORD*, HWND owner) {
    return win32::Ask(new SelectDialog(win32::ClientWidget(owner)),
                      [](const SelectDialog& dialog) { return dialog.choice(); });
}

std::optional<KX_SAVECHOICE> kxlibSaveEntryDialog(KX_APPRECORD* app, HWND owner, const KX_SAVECHOICE& start) {
    // People see what they name, also where several objects are saved at once.
    kxsysShowOwnerWindow(app, reinterpret_cast<WPARAM>(owner));
    return win32::Ask(new SaveDialog(win32::ClientWidget(owner), start),
                      [](const SaveDialog& dialog) { return dialog.choice(); });
}
