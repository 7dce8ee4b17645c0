/*
 * Holds the conditions under which a popup of a sequence may be shown, and creates its
 * configuration from the class named in the content. The window, the cooldowns and the validator
 * are separate checks, which the caller has to combine. BeginCooldowns restarts the same cooldowns
 * that HasRested asks.
 */
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Validators/Cooldowns.h"
#include "Game/UI/Validators/ValidatorBases.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// All bounds are inclusive. Once one of them isn't 0, all four count, and a maximum of 0 is a real
// bound: with sessions 1 to 3 and both round bounds 0, session 2 passes in round 0 but not in
// round 1.
bool SequencedPopupSettings::IsInWindow(int32_t session, int32_t round) const {
    if (minSession == 0 && maxSession == 0 && minRound == 0 && maxRound == 0)
        return true;
    return minSession <= session && session <= maxSession && minRound <= round && round <= maxRound;
}

// True without cooldowns. Stops at the first cooldown that isn't over, so the later ones aren't
// asked.
bool SequencedPopup::HasRested(const IContext *context) const {
    return std::ranges::all_of(cooldowns, [context](const auto &cooldown) { return cooldown->IsDataValid(context); });
}

void SequencedPopup::BeginCooldowns() const {
    for (const Ref<CooldownDefinition> &cooldown : cooldowns)
        cooldown->Reset();
}

std::shared_ptr<PopupConfig> SequencedPopup::CreatePopupConfig(const SequenceContext &context) {
    // A missing class, or one that isn't a PopupConfig, gives null, so callers must check the
    // result.
    if (!type || !type->DerivesFrom(Type::Of<PopupConfig>()))
        return nullptr;
    const auto config = type->Create<PopupConfig>();
    // Only configurations that implement the interface get the context, which may be null.
    if (const auto contextual = dynamic_cast<IPopupConfigWithContext *>(config.get()))
        contextual->SetContext(context);
    return config;
}

std::string SequencedPopup::GetDebugString(std::string_view name) const {
    const auto letter = [](bool flag) { return flag ? "T" : "F"; };
    return Format("{0}\ne:{1}, p:{2}, il:{3}, ibl:{4}, mns:{5}, mxs:{6}, mnr:{7}, mxr:{8}", name, letter(enabled),
                  priority, letter(ignoresLimit), letter(ignoredByLimit), minSession, maxSession, minRound, maxRound);
}

bool ScriptableSequencedPopup<>::IsValid() { return (!validator || validator->IsValid()) && UntypedPopup().IsValid(); }

// Asks the popup's IsValid and not its IsDataValid. The latter calls the popup's Validator, which
// ScriptablePopupSequencer sets to this very method, so the two would call each other without end.
bool ScriptableSequencedPopup<>::IsDataValid(const IContext *const &context) {
    return (!validator || AskWithContext(*validator, context)) && UntypedPopup().IsValid();
}

void SequencedPopupSettings::Describe(TypeDescription<SequencedPopupSettings> type) {
    using Self = SequencedPopupSettings;
    type.Fields<&Self::enabled, &Self::priority, &Self::ignoresLimit, &Self::ignoredByLimit, &Self::repeatable,
                &Self::maxSession, &Self::minSession, &Self::maxRound, &Self::minRound>();
}
void SequencedPopup::Describe(TypeDescription<SequencedPopup> type) {
    type.Base<SequencedPopupSettings>()
        .Field<&SequencedPopup::type>("popupConfig")
        .Fields<&SequencedPopup::cooldowns, &SequencedPopup::explainsPoints, &SequencedPopup::precedesLetters>();
}
void ScriptableSequencedPopup<>::Describe(TypeDescription<ScriptableSequencedPopup> type) {
    type.Base<AssetValidator>().Fields<&ScriptableSequencedPopup::validator>();
}
DESCRIBED_TYPE(SequencedPopup, "Tarrowby.SequencedPopup")
DESCRIBED_TYPE(ScriptableSequencedPopup<>, "Tarrowby.ScriptableSequencedPopup")
DESCRIBED_TYPE(BaseScriptableSequencedPopup, "Tarrowby.BaseScriptableSequencedPopup")

}
