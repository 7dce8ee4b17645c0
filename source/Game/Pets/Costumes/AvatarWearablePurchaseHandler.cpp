#include "Game/Pets/Costumes/AvatarWearablePurchaseContext.h"
#include "Game/Pets/Costumes/IPetShop.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"

namespace Tarrowby {

using namespace Norvex;

// Wearables are shown apart from the rest, and then tried on.
class AvatarWearablePurchaseHandler final : public FeatureStorePurchaseHandler<AvatarWearablePurchaseContext> {
public:
    using Source = AvatarWearablePurchaseContext::Source;

    class WearablePurchaseSource final : public IRewardSource {
    public:
        std::optional<std::string> Id() const override { return "WearablePurchaseSource"; }
        std::optional<std::string> DisplayName() const override { return "WearablePurchaseSource"; }
        std::string Context() const override { return std::string(RewardConstants::Context::PURCHASE); }
    };

    using FeatureStorePurchaseHandler::IsAvailable;
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        const std::shared_ptr<HardStoreItem> item = FindItem<HardStoreItem>(context);
        return item && std::ranges::any_of(item->Rewards, IsWearable) &&
               FeatureStorePurchaseHandler::IsAvailable(context, setItem);
    }
    void Purchase(IPurchaseContextWithItem &context) override {
        const auto *wearable = dynamic_cast<const AvatarWearablePurchaseContext *>(&context);
        if (!wearable)
            return;
        source = wearable->source;
        StorePurchaseHandler::Purchase(context);
    }
    void GrantRewards(IPurchaseContextWithItem &context) override {
        const ServiceRef<IPetShop> pets;
        for (const RewardModel &reward : context.Item() ? context.Item()->Rewards : RewardModels()) {
            IRewardSource &giver = IsWearable(reward) ? static_cast<IRewardSource &>(wearablePurchaseSource) : context;
            ServiceRef<IRewardService>()->ApplyAll({reward}, &giver);
            const Value *id = IsWearable(reward) ? reward.FindData("id") : nullptr;
            if (id && reward.Key == "AvatarWearableCollection")
                collection = Convert<std::string>(*id);
            else if (id && pets)
                collection = pets->CollectionOf(Convert<std::string>(*id));
        }
        CollectPurchaseStats(context);
        PurchaseDisplay::AfterMessages(context, Delegate(this, &AvatarWearablePurchaseHandler::ProcessDisplay));
    }

    static void Describe(TypeDescription<AvatarWearablePurchaseHandler> type) {
        type.Base<ScriptablePurchaseHandler>();
    }

protected:
    void ProcessDisplay(IPurchaseContextWithItem &context) override {
        const ServiceRef<IRewardFlowManager> flow;
        if (context.HideRewardFlow && flow->HasRewards({&context})) {
            flow->RemoveRewards(context);
            return AnnounceEnd(context);
        }
        const auto next = [this, kept = KeptContext(&context)] {
            if (kept)
                AfterRewards(*kept);
        };
        if (flow->HasRewards({&context}))
            flow->ShowPopup({&context}, {.onComplete = {this, next}});
        else
            next();
    }

private:
    static bool IsWearable(const RewardModel &reward) {
        return reward.Key == "AvatarWearable" || reward.Key == "AvatarWearableCollection";
    }
    // Who bought it in the pet shop is there already. Either way the purchase ends here.
    void AfterRewards(IPurchaseContextWithItem &context) {
        const ServiceRef<IPetShop> pets;
        if (source == Source::PET_SHOP || !pets)
            ServiceRef<IRewardFlowManager>()->RemoveRewards(wearablePurchaseSource);
        else
            pets->ShowNewWearables(wearablePurchaseSource, collection);
        AnnounceEnd(context);
    }

    Source source = Source::STORE;
    std::string collection;
    WearablePurchaseSource wearablePurchaseSource;
};
DESCRIBED_TYPE(AvatarWearablePurchaseHandler, "Tarrowby.AvatarWearablePurchaseHandler")

}
