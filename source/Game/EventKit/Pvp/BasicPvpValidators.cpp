/*
 * Answers from an event's settings and the player's stored state whether he may be put into a
 * group and whether a model may be created. The three group validators share one base check, to
 * which two add a condition of their own. The two model validators divide the standardized events
 * by whether the player has asked to start: the first can pass until he has, the second only
 * afterwards.
 */
#include "Game/Player/Records/PVPData.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"

#include "Engine/LiveEvents/Pvp/PVPValidators.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

// Validators that decide when the player may join a competition, and when it gets its model. Usually he joins without
// being asked, and the model follows. If IsStandardized(), the model comes first and lets him choose when to join. So a
// validator may be asked before there is a model.
namespace Tarrowby {

using namespace Norvex;

// The limit is inclusive: with MinLevel() at 20, level 20 passes and level 19 fails.
static bool IsUnlocked(const IPVPEvent &event) { return ServiceRef<User>()->UnlockedLevel() >= event.MinLevel(); }

class DefaultPVPCheckGroupValidator : public AbstractPVPCheckGroupValidator {
public:
    using AbstractPVPCheckGroupValidator::IsValid;
    bool IsValid(const std::string &eventId, const IPVPEvent *event, bool) override {
        // A null event passes here, while both model validators below refuse one. An ordinary
        // event needs only the level; a standardized one also needs the player's request, so that
        // he isn't grouped before he chooses.
        return !event || (IsUnlocked(*event) &&
                          (!event->IsStandardized() || NoModelPvpStateAccessor::HasRequestedToStart(eventId)));
    }
    static void Describe(TypeDescription<DefaultPVPCheckGroupValidator> type) {
        type.Base<AbstractPVPCheckGroupValidator>();
    }
};

class RainbowChallengePVPCheckGroupValidator final : public DefaultPVPCheckGroupValidator {
public:
    using DefaultPVPCheckGroupValidator::IsValid;
    bool IsValid(const std::string &eventId, const IPVPEvent *event, bool hasGroup) override {
        const ServiceRef<IRainbowRunManager> run;
        // An active run matters only for joining. A player who has a group still passes after the
        // run has ended; one without is refused then, and also if there is no run manager.
        return DefaultPVPCheckGroupValidator::IsValid(eventId, event, hasGroup) &&
               (hasGroup || (run && run->IsActive()));
    }
    static void Describe(TypeDescription<RainbowChallengePVPCheckGroupValidator> type) {
        type.Base<DefaultPVPCheckGroupValidator>();
    }
};

// Fails once the player's rewards have been paid: then the treasure is over for him.
class TeamworkTreasurePVPCheckGroupValidator final : public DefaultPVPCheckGroupValidator {
public:
    using DefaultPVPCheckGroupValidator::IsValid;
    bool IsValid(const std::string &eventId, const IPVPEvent *event, bool hasGroup) override {
        // The cast gives null for null and for data of another class. Either way no payment is
        // known, and the base check alone decides.
        const auto *treasure =
            dynamic_cast<const TeamworkTreasure *>(ServiceRef<User>()->GetComponent<PVPData>()->GetEventData(eventId));
        return DefaultPVPCheckGroupValidator::IsValid(eventId, event, hasGroup) &&
               (!treasure || treasure->ReceivedRewards() == 0);
    }
    static void Describe(TypeDescription<TeamworkTreasurePVPCheckGroupValidator> type) {
        type.Base<DefaultPVPCheckGroupValidator>();
    }
};

class DefaultCheckCompletePvpCreateModelValidator final : public AbstractPvpCreateModelValidator {
public:
    using AbstractPvpCreateModelValidator::IsValid;
    bool IsValid(const std::string &eventId, const IPVPEvent *event) override {
        return event && event->IsStandardized() && IsUnlocked(*event) &&
               !NoModelPvpStateAccessor::IsTerminated(eventId) &&
               !NoModelPvpStateAccessor::HasRequestedToStart(eventId);
    }
    static void Describe(TypeDescription<DefaultCheckCompletePvpCreateModelValidator> type) {
        type.Base<AbstractPvpCreateModelValidator>();
    }
};

class DefaultGetGroupCompletePvpCreateModelValidator final : public AbstractPvpCreateModelValidator {
public:
    using AbstractPvpCreateModelValidator::IsValid;
    bool IsValid(const std::string &eventId, const IPVPEvent *event) override {
        // An ordinary event passes without a level check. For an unlocked standardized event that
        // isn't terminated, exactly one of the two model validators passes: the one above before
        // the request, this one after it. Once it is terminated, neither does.
        return event && (!event->IsStandardized() || (!NoModelPvpStateAccessor::IsTerminated(eventId) &&
                                                      NoModelPvpStateAccessor::HasRequestedToStart(eventId)));
    }
    static void Describe(TypeDescription<DefaultGetGroupCompletePvpCreateModelValidator> type) {
        type.Base<AbstractPvpCreateModelValidator>();
    }
};

DESCRIBED_TYPE(DefaultPVPCheckGroupValidator, "Tarrowby.DefaultPVPCheckGroupValidator")
DESCRIBED_TYPE(RainbowChallengePVPCheckGroupValidator, "Tarrowby.RainbowChallengePVPCheckGroupValidator")
DESCRIBED_TYPE(TeamworkTreasurePVPCheckGroupValidator, "Tarrowby.TeamworkTreasurePVPCheckGroupValidator")
DESCRIBED_TYPE(DefaultCheckCompletePvpCreateModelValidator, "Tarrowby.DefaultCheckCompletePvpCreateModelValidator")
DESCRIBED_TYPE(DefaultGetGroupCompletePvpCreateModelValidator,
               "Tarrowby.DefaultGetGroupCompletePvpCreateModelValidator")

}
