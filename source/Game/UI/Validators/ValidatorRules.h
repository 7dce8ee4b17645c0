#pragma once

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Defines a validator that has no settings, just one rule. It belongs in its feature's source file. Kind is its base
// class, which passes the parameter to the rule:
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

// Calls the rule with the subject, cast to the class that the rule takes. False for null, and for a subject of another
// class.
template <typename Wanted, typename Subject>
bool AskRule(bool (*rule)(Wanted &), Subject *subject) {
    Wanted *wanted = dynamic_cast<Wanted *>(subject);
    return wanted && rule(*wanted);
}
template <typename Subject>
bool AskRule(bool (*rule)(), Subject *) {
    return rule();
}

// The base of validators whose rule takes no parameter.
template <typename Self>
struct PlainRule : Norvex::AssetValidator {
    using RuleBase = Norvex::AssetValidator;
    bool IsValid() override { return Self::Holds(); }
};

// The base of validators that check a subject, such as a model. Their rule may take this subject as its parameter.
template <typename Self, typename Base, typename Subject>
struct DataRule : Base {
    using RuleBase = Base;
    bool IsDataValid(Subject *const &subject) override { return AskRule(&Self::Holds, subject); }
};
template <typename Self>
using ContextRule = DataRule<Self, Norvex::ContextualAssetValidator, const Norvex::IContext>;

// Returns null, without logging an error, if there is no such service. FindConfig does the same for configuration
// roots.
template <typename T>
T *FindService() {
    return Norvex::Services::Container().ResolveOpt<T>();
}
template <typename T>
T *FindConfig() {
    const auto roots = FindService<Norvex::ConfigRootCache>();
    return roots ? roots->template TryGet<T>() : nullptr;
}

// Calls the rule with a service. False if there is no such service.
template <typename Service>
bool AskRuleAboutService(bool (*rule)(Service &)) {
    return AskRule(rule, FindService<std::remove_const_t<Service>>());
}
template <typename Self>
struct ServiceRule : Norvex::AssetValidator {
    using RuleBase = Norvex::AssetValidator;
    bool IsValid() override { return AskRuleAboutService(&Self::Holds); }
};

// Whether className is the short name of the object's own class, not of a base class.
template <typename T>
bool IsExactly(const T &object, std::string_view className) {
    return Type::OfObject(object).Name() == className;
}

// 0 before there is a player.
int32_t PlayersUnlockedLevel();
bool HasCompletedTutorial(const std::string &name);
// Whether a cooldown is still running. After the first question to the player it lasts for "base", and each further
// question multiplies it.
bool IsInGrowingCooldown(double base, double multiplier, int32_t timesAsked, int64_t elapsed);
constexpr int64_t secondsPerDay = 86400;

}
