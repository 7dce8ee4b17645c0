#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

// The stored state of a competition, with a class for each kind. The constructors take the dictionary "pvp" and the
// event's id. Times are Unix seconds.
namespace Tarrowby {

class BasePVPState : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    BasePVPState(const Dictionary &pvp, const std::string &eventId) : AbstractUntypedDictionaryWrapper(pvp, eventId) {}
    virtual ~BasePVPState() = default;

    // When the competition began for this player. RoundsAtStart is how many rounds had been played by then.
    STORED_GETTER(ActivateTime, "activateTime", int64_t, 0, WriteBack);
    // Sets the time to now.
    void SetActivateTime() const;
    STORED_KEY(RoundsAtStart, "roundsAtStart", int32_t, 0, WriteBack);

    int32_t GetNumPurchasedOffer(int32_t index) const;
    void IncrementNumPurchasedOffer(int32_t index) const;
    void ClearData() const { ClearDictionary(); }
};

class StandardizedBasePvpState : public BasePVPState, public IStandardizedState {
public:
    using BasePVPState::BasePVPState;

    // Whether the player has opened one of the competition's popups.
    STORED_KEY(IsKnown, "isKnown", bool, false, LeaveMissing);
    // HasRequestedToStart: the player's group was requested. EventWasStarted: the group has arrived.
    STORED_KEY(HasRequestedToStart, "hasRequestedToStart", bool, false, LeaveMissing);
    STORED_OVERRIDE(EventWasStarted, "eventWasStarted", bool, false, LeaveMissing);
    STORED_KEY(HasCalledClaimOnceAfterExpire, "hasCalledClaimOnce", bool, false, LeaveMissing);
    STORED_OVERRIDE(IsTerminated, "isTerminated", bool, false, LeaveMissing);
    STORED_OVERRIDE(TerminateLevelsPlayed, "terminatedLevelsPlayed", int32_t, 0, LeaveMissing);
    STORED_OVERRIDE(PendingAutoPopOnEndState, "pendingAutoPopOnEndState", bool, true, LeaveMissing);
};

// Adds the values of a race for trophies and crowns.
template <std::derived_from<BasePVPState> Base>
class WithCrowns : public Base {
public:
    static constexpr std::string_view GOLD_TYPE = "gold";
    static constexpr std::string_view SILVER_TYPE = "silver";
    static constexpr std::string_view BRONZE_TYPE = "bronze";
    static constexpr std::string_view COPPER_TYPE = "copper";

    using Base::Base;
    using Base::StateData;

    STORED_KEY(Trophies, "trophies", int32_t, 0, WriteBack);
    // The number of milestones of the player's own goal that he was rewarded for.
    STORED_KEY(PersonalRewardsCollected, "personalRewardsCollected", int32_t, 0, WriteBack);

    // Adds one crown of this type. An unknown type is ignored.
    void IncrementCrown(std::string_view crownType) const;
    // The number of crowns of this type or a better one; 0 for an unknown type.
    int32_t GetPersonalGoalsCrownCount(std::string_view crownType) const;
    void DebugSetGoldCrowns(int32_t crowns) const { this->Set("goldCrowns", crowns); }

private:
    // The types of crowns, the best first.
    static constexpr std::string_view TYPES[] = {GOLD_TYPE, SILVER_TYPE, BRONZE_TYPE, COPPER_TYPE};
};

using CrownRace = WithCrowns<BasePVPState>;

class AirshipChasePvpState final : public WithCrowns<StandardizedBasePvpState> {
public:
    using WithCrowns::WithCrowns;

    STORED_KEY(AlreadyPlayedEndAnimations, "alreadyPlayedEndAnimations", bool, false, LeaveMissing);
    STORED_KEY(HasAutoDisplayedRewardsToolTipOnce, "hasDisplayedRewardsToolTipOnce", bool, false, LeaveMissing);
};

class TeamworkTreasure final : public BasePVPState {
public:
    using BasePVPState::BasePVPState;

    // The player's share of the common goal.
    STORED_KEY(Score, "score", int32_t, 0, WriteBack);
    // When the final reward was granted; 0 until then.
    STORED_KEY(ReceivedRewards, "receivedRewards", int64_t, 0, WriteBack);
};

}
