#include <algorithm>
#include <vector>

#include "host/services.h"

namespace {

class Publisher final : public IKX_Publisher {
  public:
    void Subscribe(IKX_Subscriber* subscriber) override {
        auto& all = list_->subscribers;
        if (subscriber && std::ranges::find(all, subscriber) == all.end()) all.push_back(subscriber);
    }

    void Unsubscribe(IKX_Subscriber* subscriber) override {
        // Places stay as they are until no event is on its way.
        if (subscriber)
            std::ranges::replace(list_->subscribers, subscriber, static_cast<IKX_Subscriber*>(nullptr));
        list_->tidy();
    }

    void Publish(IKX_Subscriber* sender, unsigned event, WPARAM wParam, LPARAM lParam) override {
        // A subscriber may end the publisher itself.
        const std::shared_ptr<List> list = list_;
        ++list->running;
        // Who subscribes meanwhile hears of the next event first.
        const std::size_t count = list->subscribers.size();
        for (std::size_t i = 0; i < count; ++i)
            if (IKX_Subscriber* subscriber = list->subscribers[i]; subscriber && subscriber != sender)
                subscriber->Notify(event, wParam, lParam);
        --list->running;
        list->tidy();
    }

  private:
    struct List {
        std::vector<IKX_Subscriber*> subscribers;
        int running = 0;

        void tidy() {
            if (running == 0) std::erase(subscribers, nullptr);
        }
    };
    std::shared_ptr<List> list_ = std::make_shared<List>();
};

}  // namespace

std::shared_ptr<IKX_Publisher> kxdevPublisherCreate() {
    return std::make_shared<Publisher>();
}
