/*
 * Decides from the player's state and the settings in CRMConfig whether a campaign trigger is due.
 * Four of the validators supply just a static Rule, which the shared template calls both on the
 * first run and otherwise. The one for the end of the content keeps state of its own instead, so
 * that it can tell a player who has just arrived there from one who was there before.
 */
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Campaigns/ScriptableCRMSequence.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/TimedModifier.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"

// The conditions under which the triggers of campaigns apply when the player comes to the map.
namespace Tarrowby {

using namespace Norvex;

namespace {

// Checks a single rule, which compares the player with the settings in CRMConfig.
template <typename Self>
class CRMRuleValidator : public BaseCRMValidator {
public:
    static void Describe(TypeDescription<Self> type) { type.template Base<BaseCRMValidator>(); }

protected:
    bool IsValidOnFirstRun() override { return Holds(); }
    bool IsValidOtherwise(const IContext *) override { return Holds(); }

private:
    // Self::Rule is bound at compile time, so a subclass needs no virtual method. Without a
    // configuration or a user the rule isn't asked, and the trigger doesn't apply.
    static bool Holds() {
        const CRMConfig *config = FindConfig<CRMConfig>();
        const ServiceRef<User> user;
        return config && user && Self::Rule(*config, *user);
    }
};

// A currency that the inventory doesn't know counts as INT32_MAX, so that a wrong key isn't
// mistaken for one that has run out.
int32_t QuantityOf(const User &user, std::string_view key) {
    const ICurrency *currency = user.GetComponent<Inventory>()->GetCurrency(key);
    return currency ? currency->Quantity() : INT32_MAX;
}

}

struct OutOfCurrencyCRMValidator final : CRMRuleValidator<OutOfCurrencyCRMValidator> {
    static bool Rule(const CRMConfig &config, const User &user) {
        // The threshold itself is included: at 100, a player with 100 coins qualifies and one with
        // 101 doesn't.
        return QuantityOf(user, Store::Currencies::COINS) <= config.outOfCurrencyThreshold;
    }
};
DESCRIBED_TYPE(OutOfCurrencyCRMValidator, "Tarrowby.OutOfCurrencyCRMValidator")

struct OutOfBoostersCRMValidator final : CRMRuleValidator<OutOfBoostersCRMValidator> {
    static bool Rule(const CRMConfig &config, const User &user) {
        // One booster at zero is enough, even if the others are in stock. An empty list never
        // qualifies.
        return std::ranges::any_of(config.OutOfBoostersTriggerBoosters,
                                   [&](const std::string &booster) { return QuantityOf(user, booster) == 0; });
    }
};
DESCRIBED_TYPE(OutOfBoostersCRMValidator, "Tarrowby.OutOfBoostersCRMValidator")

struct WinLoseStreakCRMValidator final : CRMRuleValidator<WinLoseStreakCRMValidator> {
    static bool Rule(const CRMConfig &config, const User &user) {
        const int32_t limit = config.StreakActiveWinLoseTrigger, streak = user.GetComponent<Stats>()->WinLoseStreak();
        // The sign of the limit picks the kind of streak: 3 holds from a streak of 3 upwards, -3
        // from -3 downwards. Zero turns the rule off; without that check, a streak of 0 or less
        // would satisfy it.
        return limit != 0 && (limit > 0 ? streak >= limit : streak <= limit);
    }
};
DESCRIBED_TYPE(WinLoseStreakCRMValidator, "Tarrowby.WinLoseStreakCRMValidator")

struct TimedBoosterCRMValidator final : CRMRuleValidator<TimedBoosterCRMValidator> {
    static bool Rule(const CRMConfig &config, const User &user) {
        const auto isEnding = [&](const std::string &booster) {
            const ICurrency *currency = user.GetComponent<Inventory>()->GetCurrency(booster);
            const ITimedModifier *timed = currency ? currency->TimedModifier() : nullptr;
            // A modifier that isn't active is passed over, so a booster whose time has run out
            // doesn't count as ending.
            return timed && timed->Active() && timed->TimeLeft() <= config.TimedBoosterActiveTimeTrigger;
        };
        return config.TimedBoosterActiveTimeTrigger > 0 &&
               std::ranges::any_of(config.TimedBoosterActiveTimeBoosters, isEnding);
    }
};
DESCRIBED_TYPE(TimedBoosterCRMValidator, "Tarrowby.TimedBoosterCRMValidator")

// Valid for a player who has won the last level: when the app starts, and when he has just done it.
class EndOfContentCRMValidator final : public BaseCRMValidator {
public:
    static void Describe(TypeDescription<EndOfContentCRMValidator> type) { type.Base<BaseCRMValidator>(); }

protected:
    void OnEnabled() override {
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &EndOfContentCRMValidator::Initialize));
    }
    bool IsValidOnFirstRun() override { return IsAtEnd(); }
    // Holds from the moment the end is reached until the next WaitForInput, which sets wasAtEnd.
    // The check therefore has to come before that event.
    bool IsValidOtherwise(const IContext *) override { return IsAtEnd() && !wasAtEnd; }

private:
    static bool IsAtEnd() {
        const ServiceRef<User> user;
        return user && user->IsEOC();
    }
    void Initialize() {
        Services::Event()->AddEventHandler<WaitForInput>(this, &EndOfContentCRMValidator::OnWaitForInput);
    }
    // If the player is no longer at the end, this resets the flag, and reaching the end again
    // counts as new.
    void OnWaitForInput() { wasAtEnd = IsAtEnd(); }

    bool wasAtEnd = false;
};
DESCRIBED_TYPE(EndOfContentCRMValidator, "Tarrowby.EndOfContentCRMValidator")

}
