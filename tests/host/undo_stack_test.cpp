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
        bool Merge(const IKX_Undo& next) override {
            return static_cast<const Record&>(next).letter == letter;
        }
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

TEST_F(UndoStackTest, IsSavedWhereverTheMarkedStateIsReachedAgain) {
    EXPECT_TRUE(stack_->IsSaved());
    push('a');
    EXPECT_FALSE(stack_->IsSaved());
    stack_->MarkSaved();
    push('b');
    stack_->Undo();
    EXPECT_TRUE(stack_->IsSaved());
    stack_->Undo();
    EXPECT_FALSE(stack_->IsSaved());
    stack_->Redo();
    EXPECT_TRUE(stack_->IsSaved());
    stack_->Undo();
    push('c');  // as many steps as when it was saved, but not the same ones
    EXPECT_FALSE(stack_->IsSaved());
    stack_->Undo();
    EXPECT_FALSE(stack_->IsSaved());
}

TEST_F(UndoStackTest, ClearingKeepsWhetherItIsSaved) {
    push('a');
    stack_->MarkSaved();
    stack_->Clear();
    EXPECT_TRUE(stack_->IsSaved());
    push('b');
    stack_->Clear();
    EXPECT_FALSE(stack_->IsSaved());
    stack_->MarkSaved();
    EXPECT_TRUE(stack_->IsSaved());
}

TEST_F(UndoStackTest, ASaveInsideAGroupHoldsUntilTheGroupGoesOn) {
    stack_->BeginGroup("both");
    push('a');
    EXPECT_FALSE(stack_->IsSaved());
    stack_->MarkSaved();
    EXPECT_TRUE(stack_->IsSaved());
    push('b');
    stack_->EndGroup();
    EXPECT_FALSE(stack_->IsSaved());
}

TEST_F(UndoStackTest, WhoHearsOfAStepSeesTheStateAfterIt) {
    struct Asking final : IKX_Undo {
        explicit Asking(IKX_UndoStack& itsStack) : stack(itsStack) {}
        HRESULT Undo() override { return ask(); }
        HRESULT Redo() override { return ask(); }
        std::string Describe() const override { return {}; }
        HRESULT ask() {
            wasSaved = stack.IsSaved();
            return S_OK;
        }
        IKX_UndoStack& stack;
        bool wasSaved = false;
    };
    const auto record = std::make_shared<Asking>(*stack_);
    stack_->Push(record);
    stack_->Undo();
    EXPECT_TRUE(record->wasSaved);
    stack_->MarkSaved();
    stack_->Redo();
    EXPECT_FALSE(record->wasSaved);
}

TEST_F(UndoStackTest, TheNewestStepTakesInWhatFollowsAtOnce) {
    const auto steps = [this] {
        int count = 0;
        for (; stack_->CanUndo(); ++count) stack_->Undo();
        stack_->Clear();
        return count;
    };
    push('a');
    push('a');
    push('b');
    push('b');
    EXPECT_EQ(steps(), 2);

    push('a');
    stack_->MarkSaved();
    push('a');
    EXPECT_EQ(steps(), 2);

    push('a');
    push('b');
    stack_->Undo();
    push('a');
    EXPECT_EQ(steps(), 2);

    stack_->BeginGroup("group");
    push('a');
    stack_->EndGroup();
    push('a');
    EXPECT_EQ(steps(), 2);

    push('a');
    stack_->BeginGroup("group");
    push('a');
    stack_->EndGroup();
    EXPECT_EQ(steps(), 2);
}

}  // namespace
