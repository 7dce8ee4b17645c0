#pragma once

#include "Game/Store/IPurchaseService.h"

namespace Tarrowby {

// Notes in `asked` each purchase that comes with a context. The test's `answer` decides whether and how it ends.
struct FakeTill final : IPurchaseService {
    void Purchase(const std::string &, Delegate<void(bool success)>) override {}
    void Purchase(Norvex::IPurchaseContext &context) override {
        asked.push_back(&context);
        if (answer)
            answer(context);
    }
    bool GrantRewards(IPurchaseContextWithItem &) override { return false; }

    std::vector<Norvex::IPurchaseContext *> asked;
    std::function<void(Norvex::IPurchaseContext &context)> answer;
};

}
