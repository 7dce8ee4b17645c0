/*
 * Fills the settings of the timer boxes from the configuration's root "fomoBox". FromObject reads
 * the flat settings first, then the nested section for the piece threshold, and last the clock
 * tolerance and the payout table. The switch "enabled" is handled apart from the rest, because a
 * value that can't be read must not count as switching the boxes off.
 */
#include "Game/FomoBox/FomoBoxConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace Norvex;

void FomoBoxConfig::FromObject(const Value &value) {
    // Input that gives no usable reader leaves all settings as they are.
    const ConfigReader reader(value);
    if (!reader)
        return;
    // A fresh object supplies the fallbacks, so default values are kept in one place, the
    // initialisers in the header.
    const FomoBoxConfig defaults;
    const Value *enabled = reader.Find("enabled");
    // Tests whether there is a value, not whether it is true. With "enabled": false the branch is
    // taken, Enabled becomes false and IsSwitchedOff true. A missing key counts as the default,
    // false, with the same result.
    if (const auto isEnabled = enabled ? TryConvert<bool>(*enabled) : defaults.Enabled) {
        Enabled = *isEnabled;
        IsSwitchedOff = !Enabled;
    } else {
        // Only this setting is given up; the others are still read below.
        Services::GetLogger<FomoBoxConfig>().Error(
            "The setting \"enabled\" of the timer boxes can't be read, and stays as it was.");
    }
    Dictionary threshold;
    reader.ReadDefaulted("ftueEnabled", FtueEnabled, defaults.FtueEnabled)
        .ReadAnew("ftueBox", FtueBox)
        .ReadDefaulted("priority", Priority, defaults.Priority)
        .ReadDefaulted("startAt", StartAt, defaults.StartAt)
        .ReadDefaulted("minLevel", MinLevel, defaults.MinLevel)
        .ReadDefaulted("newBoxesEnabled", NewBoxesEnabled, defaults.NewBoxesEnabled)
        .ReadDefaulted("keepNewBoxOnLevelLoss", KeepNewBoxOnLevelLoss, defaults.KeepNewBoxOnLevelLoss)
        .ReadDefaulted("openCostPerMinuteLeft", OpenCostPerMinuteLeft, defaults.OpenCostPerMinuteLeft)
        .ReadDefaulted("maxOpenCost", MaxOpenCost, defaults.MaxOpenCost)
        .ReadDefaulted("alwaysDisplayPostLevel", AlwaysDisplayPostLevel, defaults.AlwaysDisplayPostLevel)
        .ReadDefaulted("chooseNotificationDelaySeconds", ChooseNotificationDelaySeconds,
                       defaults.ChooseNotificationDelaySeconds)
        .ReadDefaulted("chooseNotificationCooldownSeconds", ChooseNotificationCooldownSeconds,
                       defaults.ChooseNotificationCooldownSeconds)
        .Read("pieceThresholdCalculation", threshold);
    // Must follow the chain above, whose last step reads this section into threshold. The limits
    // matter soon: a base of 1.01 and a streak of 10 give about 1.105, which the default maximum
    // cuts to 1.1.
    ConfigReader(threshold)
        .ReadDefaulted("inputA", PieceThresholdInputA, defaults.PieceThresholdInputA)
        .ReadDefaulted("inputB", PieceThresholdInputB, defaults.PieceThresholdInputB)
        .ReadDefaulted("baseAdjustmentRatePositive", PieceThresholdAdjustmentPositive,
                       defaults.PieceThresholdAdjustmentPositive)
        .ReadDefaulted("baseAdjustmentRateNegative", PieceThresholdAdjustmentNegative,
                       defaults.PieceThresholdAdjustmentNegative)
        .ReadDefaulted("minAdjustmentRate", MinPieceThresholdAdjustment, defaults.MinPieceThresholdAdjustment)
        .ReadDefaulted("maxAdjustmentRate", MaxPieceThresholdAdjustment, defaults.MaxPieceThresholdAdjustment);
    // The default tolerance is 12 * 3600 * 1000 = 43,200,000 ms, or 12 hours.
    reader.ReadDefaulted("clockCheatToleranceMs", ClockCheatToleranceMs, defaults.ClockCheatToleranceMs)
        .ReadInPlace("boxPayoutTable", BoxPayoutTable);
}

// Lists no fields, since FromObject reads each setting by its key.
void FomoBoxConfig::Describe(TypeDescription<FomoBoxConfig> type) { type.Mark(ConfigRootAttribute{"fomoBox"}); }
DESCRIBED_TYPE(FomoBoxConfig, "Tarrowby.FomoBoxConfig")
DESCRIBED_TYPE(ConfigRootHandler<FomoBoxConfig>, "Tarrowby.FomoBoxConfigHandler")

}
