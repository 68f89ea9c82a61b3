#include "rows_aside.h"

#include <QDir>

#include <cstring>
#include <utility>

namespace {

enum Cell : char { kNull, kInteger, kReal, kText, kEndOfRow };

template <typename Number>
void Append(std::string& row, Cell kind, Number number) {
    char bytes[sizeof number];
    std::memcpy(bytes, &number, sizeof number);
    (row += kind).append(bytes, sizeof number);
}

template <typename Number>
Number Take(const std::string& block, std::size_t& at) {
    Number number;
    std::memcpy(&number, block.data() + at, sizeof number);
    at += sizeof number;
    return number;
}

}  // namespace

void KX_DBASIDE::addNull() {
    row_ += kNull;
}

void KX_DBASIDE::addInteger(std::int64_t number) {
    Append(row_, kInteger, number);
}

void KX_DBASIDE::addReal(double number) {
    Append(row_, kReal, number);
}

void KX_DBASIDE::addText(std::string_view text) {
    Append(row_, kText, text.size());
    row_ += text;
}

void KX_DBASIDE::finishRow() {
    row_ += kEndOfRow;
    last_ += row_;
    row_.clear();
}

bool KX_DBASIDE::endRow() {
    constexpr std::size_t kBlock = std::size_t{1} << 20;
    constexpr qint64 kMost = qint64{1} << 30;  // the disk is others', too
    if (last_.size() < kBlock) return true;
    if (end_ > kMost) return false;
    if (!file_) {
        file_ = std::make_unique<QTemporaryFile>(QDir::tempPath() + "/rows");
        if (!file_->open()) return false;
    }
    const auto size = static_cast<qint64>(last_.size());
    // What is still in the file's buffer may find no room later.
    if (!file_->seek(end_) || file_->write(last_.data(), size) != size || !file_->flush()) return false;
    end_ += size;
    sizes_.push_back(last_.size());
    last_.clear();
    return true;
}

bool KX_DBASIDE::turnOver() {
    at_ = 0;
    if (sizes_.empty()) {
        block_ = std::exchange(last_, {});
        return true;
    }
    block_.resize(sizes_.front());
    const auto size = static_cast<qint64>(block_.size());
    if (!file_->seek(begin_) || file_->read(block_.data(), size) != size) return false;
    begin_ += size;
    sizes_.pop_front();
    return true;
}

bool KX_DBASIDE::give(IKX_DBSINK& sink) {
    if (at_ == block_.size() && !turnOver()) return false;
    for (;;) {
        switch (block_[at_++]) {
            case kNull:
                sink.addNull();
                break;
            case kInteger:
                sink.addInteger(Take<std::int64_t>(block_, at_));
                break;
            case kReal:
                sink.addReal(Take<double>(block_, at_));
                break;
            case kText: {
                const auto size = Take<std::size_t>(block_, at_);
                at_ += size;
                sink.addText(std::string_view(block_).substr(at_ - size, size));
                break;
            }
            default:
                return true;
        }
    }
}
