/*
 * Handles purchases whose rewards include wearables. Purchase notes where the buying began and
 * starts the general purchase; GrantRewards grants the item's rewards and names ProcessDisplay as
 * the step after the messages. ProcessDisplay shows the rewards waiting for this context, if any,
 * and AfterRewards then leads to the wardrobe, or for the pet shop forgets the wearables still to
 * be shown.
 */
#include "Game/Pets/Costumes/AvatarWearablePurchaseContext.h"
#include "Game/Pets/Costumes/IPetShop.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

using namespace Norvex;

// Shows bought wearables apart from other rewards, and then has them tried on.
class AvatarWearablePurchaseHandler final : public FeatureStorePurchaseHandler<AvatarWearablePurchaseContext> {
public:
    using Source = AvatarWearablePurchaseContext::Source;

    using FeatureStorePurchaseHandler::IsAvailable;
    // One wearable among the rewards is enough. The base class is asked last, so its check doesn't
    // run for items without wearables.
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        const std::shared_ptr<HardStoreItem> item = FindItem<HardStoreItem>(context);
        return item && std::ranges::any_of(item->Rewards, IsWearable) &&
               FeatureStorePurchaseHandler::IsAvailable(context, setItem);
    }
    void Purchase(IPurchaseContextWithItem &context) override {
        const auto *wearable = dynamic_cast<const AvatarWearablePurchaseContext *>(&context);
        if (!wearable)
            return;
        // Kept for AfterRewards, which gets the context only as a general type.
        source = wearable->source;
        StorePurchaseHandler::Purchase(context);
    }
    void GrantRewards(IPurchaseContextWithItem &context) override {
        // A context without an item grants an empty list, and the statistics and messages still
        // follow.
        PurchaseDisplay::Grant(context.Item() ? context.Item()->Rewards : RewardModels(), context);
        CollectPurchaseStats(context);
        PurchaseDisplay::AfterMessages(context, Delegate(this, &AvatarWearablePurchaseHandler::ProcessDisplay));
    }

    static void Describe(TypeDescription<AvatarWearablePurchaseHandler> type) {
        type.Base<ScriptablePurchaseHandler>();
    }

protected:
    void ProcessDisplay(IPurchaseContextWithItem &context) override {
        const ServiceRef<IRewardFlowManager> flow;
        // With HideRewardFlow, waiting rewards aren't shown and the purchase ends without the
        // wardrobe. If no rewards wait, the flag changes nothing.
        if (context.HideRewardFlow && flow->HasRewards({&context})) {
            PurchaseDisplay::ForgetOnceSaved(context);
            return AnnounceEnd(context);
        }
        // The popup may complete after this method has returned, so the lambda holds the context
        // through KeptContext.
        const auto next = [this, kept = KeptContext(&context)] {
            if (kept)
                AfterRewards(*kept);
        };
        if (flow->HasRewards({&context}))
            flow->ShowPopup({&context}, {.onComplete = {this, next}, .title = PurchaseDisplay::TitleFor(context)});
        else
            next();
    }

private:
    static bool IsWearable(const RewardModel &reward) {
        return reward.Key == "AvatarWearable" || reward.Key == "AvatarWearableCollection";
    }
    // Takes the player to the wardrobe. After a purchase in the pet shop, the player is there already.
    void AfterRewards(IPurchaseContextWithItem &context) {
        if (const ServiceRef<IPetShop> pets; source == Source::PET_SHOP)
            pets->ForgetPurchasedWearables();
        else
            pets->ShowPurchasedWearables();
        AnnounceEnd(context);
    }

    Source source = Source::STORE;
};
DESCRIBED_TYPE(AvatarWearablePurchaseHandler, "Tarrowby.AvatarWearablePurchaseHandler")

}
