#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Asset.h"

namespace Norvex {
class IComponentHolder;
}

// The badges with which live events tell, on the cards around a level, how far the player has come in them.
namespace Tarrowby {

// The screen that asks for them.
struct ProgressBadgeContext {
    enum : int32_t { ACHIEVEMENTS, DESPERATE_BUY, QUIT_LEVEL, COLLECTION_SHELF, PREGAME_SLIDER };
};

// On a slider its animator gets the triggers "Hide" and "Scale", and comes to rest in the state "Wait".
class AbstractProgressBadge : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<AbstractProgressBadge> type);
};

class IPrizeShopProgressBadge {
public:
    virtual ~IPrizeShopProgressBadge() = default;
    virtual int32_t GetTicketCount() const = 0;
};

// What the advert after a level has paid.
class IPostLevelVideoAdRewardBadge {
public:
    virtual ~IPostLevelVideoAdRewardBadge() = default;
    virtual std::string RewardKey() const = 0;
    virtual int32_t GetQuantityIncrease() const = 0;
    virtual void SetQuantityIncreaseText(const std::string &text) = 0;
    virtual bool HasFinishedAnimating() const = 0;
};

// Chooses the badges for a screen. One that names no such asset has no badges.
class EventProgressBadgeManager : public DataAsset {
public:
    using Badges = std::vector<Ref<AbstractProgressBadge>>;

    // The models that have one.
    virtual std::vector<Norvex::IComponentHolder *> GetBadgesToShow(int32_t context) = 0;
    bool HasBadgesToShow(int32_t context) { return !GetBadgesToShow(context).empty(); }
    // Whoever asks destroys them.
    virtual Badges GenerateBadges(Transform &badgeContainer, int32_t context) = 0;

    static void Describe(TypeDescription<EventProgressBadgeManager> type);
};

}
