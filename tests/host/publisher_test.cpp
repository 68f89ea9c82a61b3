#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "host/services.h"

namespace {

struct Subscriber final : IKX_Subscriber {
    HRESULT Notify(unsigned event, WPARAM, LPARAM) override {
        events.push_back(event);
        if (action) action(event);
        return S_OK;
    }
    std::vector<unsigned> events;
    std::function<void(unsigned)> action;
};
using Events = std::vector<unsigned>;

TEST(Publisher, ReachesAllButTheSenderAlsoWhenNested) {
    const auto publisher = kxdevPublisherCreate();
    Subscriber a, b;
    for (Subscriber* subscriber : {&a, &b, &a}) publisher->Subscribe(subscriber);
    b.action = [&](unsigned event) {
        if (event == 1) publisher->Publish(&b, 2, 0, 0);
    };
    publisher->Publish(nullptr, 1, 0, 0);
    publisher->Publish(&a, 3, 0, 0);
    EXPECT_EQ(a.events, (Events{1, 2}));
    EXPECT_EQ(b.events, (Events{1, 3}));
}

TEST(Publisher, SubscribersComeAndGoDuringAnEvent) {
    const auto publisher = kxdevPublisherCreate();
    Subscriber first, late;
    auto leaving = std::make_unique<Subscriber>();
    publisher->Subscribe(&first);
    publisher->Subscribe(leaving.get());
    first.action = [&](unsigned) {
        if (!leaving) return;
        publisher->Unsubscribe(leaving.get());
        leaving.reset();
        publisher->Subscribe(&late);
    };
    publisher->Publish(nullptr, 1, 0, 0);
    EXPECT_TRUE(late.events.empty());
    publisher->Publish(nullptr, 2, 0, 0);
    EXPECT_EQ(first.events, (Events{1, 2}));
    EXPECT_EQ(late.events, (Events{2}));
}

TEST(Publisher, EndsWithinItsOwnEvent) {
    auto publisher = kxdevPublisherCreate();
    Subscriber first, second;
    publisher->Subscribe(&first);
    publisher->Subscribe(&second);
    first.action = [&](unsigned) { publisher.reset(); };
    publisher->Publish(nullptr, 1, 0, 0);
    EXPECT_EQ(second.events, (Events{1}));
}

}  // namespace
