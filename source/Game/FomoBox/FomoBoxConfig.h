#pragma once

#include "Game/Configuration/Economy/FomoBox.h"

namespace Tarrowby {

// The boxes that a great move earns, and that open after some time or for coins.
class FomoBoxConfig final : public Norvex::AbstractConfigRoot {
public:
    static constexpr int64_t DEFAULT_SERVER_TIME_TOLERANCE_MS = 12 * 3600 * 1000;

    bool Enabled = false;
    // Whether designers have switched the boxes off, which takes them from all players. An unreadable value leaves this
    // and Enabled as they were.
    bool IsSwitchedOff = false;
    bool FtueEnabled = false;
    // The player's first box; if unset, the first box is drawn like any other.
    std::optional<FomoBox> FtueBox;
    int32_t Priority = 0;
    // In Unix seconds.
    int64_t StartAt = 0;
    int32_t MinLevel = 0;
    bool NewBoxesEnabled = true;
    bool KeepNewBoxOnLevelLoss = false;
    // In coins. A maximum below 1 means no limit.
    float OpenCostPerMinuteLeft = 1;
    int32_t MaxOpenCost = -1;
    bool AlwaysDisplayPostLevel = false;
    double ChooseNotificationDelaySeconds = 4;
    int64_t ChooseNotificationCooldownSeconds = 0;

    // A move earns a box if it breaks at least exp(InputA * ln(m) + InputB * a) pieces. Here, m is the level's number
    // of moves, and a is (1 + adjustment) ^ streak, but kept between the minimum and the maximum.
    float PieceThresholdInputA = -0.95f;
    float PieceThresholdInputB = 5.6f;
    float PieceThresholdAdjustmentPositive = 0.01f;
    float PieceThresholdAdjustmentNegative = 0.015f;
    float MinPieceThresholdAdjustment = 0.9f;
    float MaxPieceThresholdAdjustment = 1.1f;

    // How far the device's clock may be from the server's for timers to count.
    int64_t ClockCheatToleranceMs = DEFAULT_SERVER_TIME_TOLERANCE_MS;
    GenericWeightedPayoutTable<FomoBox> BoxPayoutTable;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FomoBoxConfig> type);
};

}
