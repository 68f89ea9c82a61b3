// Rows that are taken from an embedded database before anybody wants them: a read that waits for people keeps
// everybody else from writing to the file. Most of them lie in a temporary file of their own, as they may be
// very many.
#pragma once

#include "database/cursor.h"

#include <QTemporaryFile>

#include <deque>

class KX_DBASIDE final : public IKX_DBSINK {
  public:
    void addNull() override;
    void addInteger(std::int64_t number) override;
    void addReal(double number) override;
    void addText(std::string_view text) override;
    void finishRow() override;
    bool endRow() override;  // false: there is no room for more

    bool isEmpty() const { return at_ == block_.size() && sizes_.empty() && last_.empty(); }
    // Gives the first row, which then is gone. False: it can't be read any more.
    bool give(IKX_DBSINK& sink);

  private:
    bool turnOver();

    std::string row_;   // that comes
    std::string last_;  // the block that is filled
    std::string block_;
    std::size_t at_ = 0;  // in the block that is read
    std::unique_ptr<QTemporaryFile> file_;
    std::deque<std::size_t> sizes_;  // of the blocks that the file still has
    qint64 begin_ = 0, end_ = 0;     // of these
};
