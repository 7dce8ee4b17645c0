/*
 * Checks that a purchase by product ID reports its result to the caller even when it ends long
 * after `Purchase` has returned. The handler keeps the context and the fallback keeps its
 * continuation, so the test decides when either goes on.
 */
#include "Engine/Store/PurchaseCoordinator.h"

#include "Engine/EngineFixture.h"
#include "Foundation/Describe.h"

namespace Norvex {
namespace {

// A store that completes purchases when the test says so.
class SlowHandler final : public ScriptablePurchaseHandler {
public:
    bool CanProvide(const RewardModel &) override { return true; }
    void DisplayStore(const RewardModel &, const Action &) override {}
    void Purchase(IPurchaseContext &context) override { asked = KeptContext(&context); }
    bool IsAvailable(IPurchaseContext &) override { return true; }
    bool CanAfford(IPurchaseContext &, RewardModels &) override { return isRich; }

    static void Describe(TypeDescription<SlowHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

    // Nothing here clears it. The test expects it to read as false after completion, which shows
    // that the context is gone.
    static inline Ref<IPurchaseContext> asked;
    static inline bool isRich = true;
};
DESCRIBED_TYPE(SlowHandler, "Tests.SlowHandler")

struct SlowFallback final : IPurchaseFallbackStrategy {
    void HandleInsufficientCurrency(const PurchaseHandlers &, const RewardModels &, const Action &onComplete) override {
        // Kept instead of called, so the purchase stays halted until the test calls `goOn`.
        goOn = onComplete;
    }
    Action goOn;
};

using PurchaseCoordinatorTest = EngineTest;

TEST_F(PurchaseCoordinatorTest, WhoBuysByAProductsIdHearsTheEndHoweverLateItComes) {
    const Owned<SlowHandler> handler = CreateAsset<SlowHandler>();
    SlowFallback fallback;
    PurchaseCoordinator coordinator(PurchaseHandlerSequence({handler.get()}),
                                    Services::GetLogger<PurchaseCoordinator>(), fallback);
    std::vector<bool> ends;
    // The rich player's purchase reaches the handler at once. The poor one's first stops at the
    // fallback, so `asked` is set only after `goOn`.
    for (const bool isRich : {true, false}) {
        SlowHandler::isRich = isRich;
        coordinator.Purchase("gems", [&](bool success) { ends.push_back(success); });
        if (!isRich)
            fallback.goOn();
        ASSERT_TRUE(SlowHandler::asked);
        SlowHandler::asked->OnComplete(isRich);
        EXPECT_FALSE(SlowHandler::asked) << "Nobody waits any longer";
    }
    EXPECT_THAT(ends, testing::ElementsAre(true, false));
}

}
}
