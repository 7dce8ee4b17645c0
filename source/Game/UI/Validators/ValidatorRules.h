#pragma once

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Most validators have no settings and are one rule. Such a one is written in its feature's source file, with its kind
// and what that kind hands to the rule:
//
//     RULE_VALIDATOR(HintWordsLastChanceValidator, ValidatedEventRule, IHintWordsQuestModel &model) {
//         return model.HasLastChance();
//     }
//
// The kinds for live events are in EventKit/EventValidators.h.
#define RULE_VALIDATOR(Name, Kind, ...)                                                                                \
    struct Name final : Kind<Name> {                                                                                   \
        static bool Holds(__VA_ARGS__);                                                                                \
        static void Describe(TypeDescription<Name> type) { type.Base<RuleBase>(); }                                    \
    };                                                                                                                 \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)                                                                            \
    bool Name::Holds(__VA_ARGS__)

// Asks the rule about the subject as the class that the rule takes. None, and one of another class, fail.
template <typename Wanted, typename Subject>
bool AskRule(bool (*rule)(Wanted &), Subject *subject) {
    Wanted *wanted = dynamic_cast<Wanted *>(subject);
    return wanted && rule(*wanted);
}
template <typename Subject>
bool AskRule(bool (*rule)(), Subject *) {
    return rule();
}

// The rule takes nothing.
template <typename Self>
struct PlainRule : Norvex::AssetValidator {
    using RuleBase = Norvex::AssetValidator;
    bool IsValid() override { return Self::Holds(); }
};

// The rule takes what the validator is asked about, or nothing.
template <typename Self, typename Base, typename Subject>
struct DataRule : Base {
    using RuleBase = Base;
    bool IsDataValid(Subject *const &subject) override { return AskRule(&Self::Holds, subject); }
};
template <typename Self>
using ContextRule = DataRule<Self, Norvex::ContextualAssetValidator, const Norvex::IContext>;

// None, and nothing in the log, where the game has no such service or root of the configuration.
template <typename T>
T *FindService() {
    return Norvex::Services::Container().ResolveOpt<T>();
}
template <typename T>
T *FindConfig() {
    const auto roots = FindService<Norvex::ConfigRootCache>();
    return roots ? roots->template TryGet<T>() : nullptr;
}

// The rule takes a service; without one it fails.
template <typename Service>
bool AskRuleAboutService(bool (*rule)(Service &)) {
    return AskRule(rule, FindService<std::remove_const_t<Service>>());
}
template <typename Self>
struct ServiceRule : Norvex::AssetValidator {
    using RuleBase = Norvex::AssetValidator;
    bool IsValid() override { return AskRuleAboutService(&Self::Holds); }
};

// By the short name of its class: one that is derived from that is not.
template <typename T>
bool IsExactly(const T &object, std::string_view className) {
    return Type::OfObject(object).Name() == className;
}

// 0 before there is a player.
int32_t PlayersUnlockedLevel();
bool HasCompletedTutorial(const std::string &name);
// A pause that grows with each time that the player has been asked: the first is the base, each further one longer by
// the multiplier.
bool IsInGrowingCooldown(double base, double multiplier, int32_t timesAsked, int64_t elapsed);
constexpr int64_t secondsPerDay = 86400;

}
