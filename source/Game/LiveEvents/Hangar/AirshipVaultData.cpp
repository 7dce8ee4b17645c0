/*
 * Reads the settings of an airship sale and decides whether such an event may start. The
 * constructor throws if a required value is missing, and the validator turns that into a logged
 * refusal.
 */
#include "Game/LiveEvents/Hangar/AirshipVaultData.h"

#include "Game/LiveEvents/Hangar/IAirshipVaultGemModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

template <typename T>
static T NeededVaultValue(const Dictionary &data, std::string_view key) {
    // Tells a missing value from a value of 0: a "coins" of 0 is accepted, but without "coins" the
    // constructor throws.
    const Value value = ValueAt(data, key);
    if (value.IsNull())
        throw FormatError(Format("The airship vault needs \"{0}\"", key));
    return Convert<T>(value);
}

AirshipVaultData::AirshipVaultData(const Dictionary &data)
    : Coins(NeededVaultValue<int32_t>(data, "coins")), MaxShown(NeededVaultValue<int32_t>(data, "maxShown")),
      MinLevel(NeededVaultValue<int32_t>(data, "minLevel")),
      AirshipKey(NeededVaultValue<std::string>(data, "airshipKey")),
      ShowNewLabel(UntypedDictionaryHelper::Get<bool>(data, "showNewLabel", false)),
      DiscountedCoins(UntypedDictionaryHelper::Get<int32_t>(data, "discountedCoins", -1)) {}

// Checks in order the type of the model, the settings, the player's level and finally the base
// class's own rules. With a minLevel of 20, a player whose unlocked level is 19 is refused before
// the base class is asked.
bool ScriptableStartAirshipVaultGemModelValidator::IsDataValid(const StartGemModelContext &context) {
    // The cast also gives null for a null model, so the code below can use the pointer.
    if (!dynamic_cast<const IAirshipVaultGemModel *>(context.GemModel))
        return false;
    try {
        const auto &definition = context.GemModel->GemUserEvent()->Event;
        const AirshipVaultData vault(definition ? definition->Data : nullptr);
        const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        return progression && progression->UnlockedLevel() >= vault.MinLevel &&
               ScriptableStartGemModelValidator::IsDataValid(context);
    } catch (...) {
        // One event with broken settings is logged and refused here, so the exception doesn't
        // reach the caller.
        CaughtExceptionLogger::Error<ScriptableStartAirshipVaultGemModelValidator>();
        return false;
    }
}

void ScriptableStartAirshipVaultGemModelValidator::Describe(
    TypeDescription<ScriptableStartAirshipVaultGemModelValidator> type) {
    type.Base<ScriptableStartGemModelValidator>();
}
DESCRIBED_TYPE(ScriptableStartAirshipVaultGemModelValidator, "Tarrowby.ScriptableStartAirshipVaultGemModelValidator")

}
