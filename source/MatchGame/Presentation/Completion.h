#pragma once

#include "Hostside/Frames/Routine.h"

#include <memory>
#include <vector>

namespace MatchGame {

// Lets a routine wait for something that calls back:
//
//     Completion shown;
//     view->TriggerAnimation(trigger, shown.Callback());
//     co_await shown;
//
// The wait ends when the callback is called, or when its last copy is destroyed, for instance with the view: then
// nobody can call it any more. Further calls change nothing.
class Completion final : public IWaitable {
public:
    Completion() = default;
    Completion(const Completion &) = delete;
    Completion &operator=(const Completion &) = delete;
    ~Completion() override {
        if (token)
            token->completion = nullptr;
    }

    // Returns the callback that ends the wait. Call this function only once.
    Action Callback() {
        const auto shared = std::make_shared<Token>(this);
        token = shared.get();
        return [shared] { shared->Finish(); };
    }

    bool IsOver() const override { return isOver; }
    bool CallWhenOver(const Action &callback) override {
        waiting.push_back(callback);
        return true;
    }

private:
    // What all copies of the callback share.
    struct Token {
        explicit Token(Completion *completion) : completion(completion) {}
        ~Token() { Finish(); }
        void Finish() {
            if (completion)
                std::exchange(completion, nullptr)->Finish();
        }
        Completion *completion;
    };

    void Finish() {
        token = nullptr;
        isOver = true;
        for (const Action &callback : std::exchange(waiting, {}))
            callback();
    }

    Token *token = nullptr;
    bool isOver = false;
    std::vector<Action> waiting;
};

}
