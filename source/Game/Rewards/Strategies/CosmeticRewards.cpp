/*
 * Unlocks profile pictures and frames, and finds their sprites. The base class reads the id from
 * the model and decides whether to announce, while the two subclasses pass the id to their own
 * service through Unlock and GetAsset.
 */
#include "Game/Rewards/Strategies/CosmeticRewards.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Profile/IPlayerIconServices.h"
#include "Game/Rewards/RewardKeys.h"

namespace Tarrowby {

using namespace Norvex;

// Null both without a model and without an "id", so callers need only one check.
static const Value *CosmeticId(const RewardModel *model) { return model ? model->FindData("id") : nullptr; }

template <typename Service>
static WeakReference FindPlayerIcon(const IRewardStrategy &strategy, std::string_view kind, std::string_view id) {
    const ServiceRef<Service> icons;
    const WeakReference icon = icons ? icons->GetSpriteReference(id, false) : WeakReference();
    // Without the service, the icon counts as not found. The error is logged, and the caller still
    // gets the empty reference.
    if (icon.IsEmpty())
        Services::GetLogger(Type::OfObject(strategy)).Error("{0} asset with key {1} could not be found.", kind, id);
    return icon;
}

void PlayerIconReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    // The order matters: Unlock runs only for an id that is a text, and its result decides whether
    // the grant is announced. The quantity plays no part in unlocking.
    if (const Value *id = CosmeticId(&model); id && id->IsText() && Unlock(std::string(id->AsText())))
        DispatchRewardGranted(model.Clone(), source);
}

WeakReference PlayerIconReward::GetAssetFromModel(const RewardModel *model, std::string_view) const {
    const Value *id = CosmeticId(model);
    // The model's id takes the place of the asset key, and the virtual GetAsset then asks the
    // subclass's service. Without a text id, there is no picture.
    return id && id->IsText() ? GetAsset(id->AsText()) : WeakReference();
}

WeakReference PlayerAvatarReward::GetAsset(std::string_view id) const {
    // ICON asks for the reward's own picture, from the base class. Other keys are taken as the id
    // of an avatar.
    return id == RewardAssetKeys::ICON ? PlayerIconReward::GetAsset(id)
                                       : FindPlayerIcon<IPlayerAvatarService>(*this, "PlayerAvatar", id);
}

WeakReference PlayerFrameReward::GetAsset(std::string_view id) const {
    return id == RewardAssetKeys::ICON ? PlayerIconReward::GetAsset(id)
                                       : FindPlayerIcon<IPlayerFrameService>(*this, "PlayerFrame", id);
}

bool PlayerAvatarReward::Unlock(const std::string &id) const {
    return ServiceRef<IPlayerAvatarService>()->UnlockAvatar(id);
}

bool PlayerFrameReward::Unlock(const std::string &id) const {
    return ServiceRef<IPlayerFrameService>()->UnlockFrame(id);
}

void PlayerIconReward::Describe(TypeDescription<PlayerIconReward> type) { type.Base<AnnouncedReward>(); }
DESCRIBED_STRATEGY(PlayerAvatarReward, PlayerIconReward)
DESCRIBED_STRATEGY(PlayerFrameReward, PlayerIconReward)

}
