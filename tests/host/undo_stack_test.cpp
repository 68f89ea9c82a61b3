#include <gtest/gtest.h>

#include "host/services.h"

namespace {

class UndoStackTest : public testing::Test {
  protected:
    struct Record final : IKX_Undo {
        Record(std::string& text, char itsLetter) : log(text), letter(itsLetter) {}
        HRESULT Undo() override { return note('-'); }
        HRESULT Redo() override { return note('+'); }
        std::string Describe() const override { return std::string("Type ") + letter; }
        HRESULT note(char sign) {
            if (gone) return E_FAIL;
            log += {sign, letter};
            return S_OK;
        }
        std::string& log;
        char letter;
        bool gone = false;
    };

    std::shared_ptr<Record> push(char letter) {
        auto record = std::make_shared<Record>(log_, letter);
        stack_->Push(record);
        return record;
    }
    std::string takeLog() { return std::exchange(log_, {}); }

    std::string log_;
    std::shared_ptr<IKX_UndoStack> stack_ = kxdevUndoStackCreate();
};

TEST_F(UndoStackTest, AGroupIsOneStep) {
    push('a');
    stack_->BeginGroup("Size/Move");
    push('b');
    stack_->BeginGroup("inner");
    push('c');
    stack_->EndGroup();
    stack_->EndGroup();
    stack_->BeginGroup("empty");
    stack_->EndGroup();

    EXPECT_EQ(stack_->UndoDescription(), "Size/Move");
    stack_->Undo();
    EXPECT_EQ(takeLog(), "-c-b");
    EXPECT_EQ(stack_->UndoDescription(), "Type a");
    EXPECT_EQ(stack_->RedoDescription(), "Size/Move");
    stack_->Redo();
    EXPECT_EQ(takeLog(), "+b+c");
    EXPECT_FALSE(stack_->CanRedo());
}

TEST_F(UndoStackTest, ANewRecordEndsRedoAndNothingIsRecordedWhileApplying) {
    push('a');
    stack_->Undo();
    stack_->SetApplying(true);
    push('x');
    stack_->SetApplying(false);
    EXPECT_TRUE(stack_->CanRedo());
    EXPECT_FALSE(stack_->CanUndo());
    push('b');
    EXPECT_FALSE(stack_->CanRedo());
}

TEST_F(UndoStackTest, AFailedStepLeavesNoHalfOfIt) {
    stack_->BeginGroup("both");
    const auto first = push('a');
    push('b');
    stack_->EndGroup();
    first->gone = true;
    EXPECT_EQ(stack_->Undo(), E_FAIL);
    EXPECT_EQ(takeLog(), "-b+b");
    EXPECT_TRUE(stack_->CanUndo());
    stack_->Clear();
    EXPECT_FALSE(stack_->CanUndo());
    EXPECT_EQ(stack_->Undo(), S_OK);
}

}  // namespace
