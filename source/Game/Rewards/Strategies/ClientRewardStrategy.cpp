/*
 * Runs a grant in two steps: ApplyQuantity makes the change, and if it returns true,
 * DispatchRewardGranted sends the event and writes the log. The two Apply overloads differ in what
 * they announce, a model generated from the count or a copy of the given one. Subclasses change a
 * grant by overriding either step.
 */
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/UI/Sprites/ISpriteService.h"

namespace Tarrowby {

using namespace Norvex;

void ClientRewardStrategy::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    if (ApplyQuantity(count, fallbackList))
        DispatchRewardGranted(Generate(count, true), source);
}

void ClientRewardStrategy::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    if (ApplyQuantity(model.Quantity, fallbackList))
        DispatchRewardGranted(model.Clone(), source);
}

void ClientRewardStrategy::DispatchRewardGranted(std::shared_ptr<RewardModel> model, IRewardSource *source) {
    // Made before the dispatch, so that the log line below doesn't need the source once the
    // listeners have run.
    const KeptRewardSource giver(source);
    RewardGrantedEvent event;
    event.Reward = model;
    event.Source = source;
    Services::Event()->Dispatch(event);
    Services::GetLogger<ClientRewardStrategy>().Info(
        "Reward granted. Key: {0}, Quantity: {1}, Source: {2}, Context: {3}", model->Key, model->Quantity, giver.Id,
        giver.Context);
}

bool PurchasableReward::ApplyQuantity(int32_t count, RewardModels &) {
    ICurrency *item = InventoryItem();
    // The sum is 64 bits wide and stops at INT32_MAX: 2,147,483,600 plus 100 is stored as
    // 2,147,483,647. A negative count lowers the quantity, which HeartsReward relies on.
    if (item)
        item->SetQuantity(int32_t(std::min<int64_t>(int64_t(item->StoredQuantity()) + count, INT32_MAX)));
    else
        Services::GetLogger<ClientRewardStrategy>().Error("The inventory has no item for the reward '{0}'", key);
    // Without an item nothing was granted, so the caller announces nothing.
    return item != nullptr;
}

ICurrency *PurchasableReward::FindCurrency(std::string_view currencyKey) {
    return ServiceRef<BaseUser>()->GetComponent<Inventory>()->GetCurrency(currencyKey);
}

WeakReference AnnouncedReward::FindSprite(std::string_view spriteKey) {
    const ServiceRef<ISpriteService> sprites;
    // A missing sprite service is treated like a missing sprite.
    const WeakReference sprite = sprites ? sprites->GetSpriteReference(std::string(spriteKey)) : WeakReference();
    return sprite.IsEmpty() ? MissingAsset(spriteKey) : sprite;
}

DESCRIBED_STRATEGY(ClientRewardStrategy, RewardStrategy)
DESCRIBED_STRATEGY(PurchasableReward, ClientRewardStrategy)
DESCRIBED_STRATEGY(AnnouncedReward, PurchasableReward)

}
