/*
 * Declares four inspectors that consist of little more than a table of settings and a tooltip
 * section; filling the list, reading it back and reporting changes are inherited from
 * FieldListInspectorController. That base asks Settings for the rows, then RangeOf and UnitOf for
 * each number. The liquid inspector overrides these two so that stored levels appear in the units
 * that the board editor's settings ask for.
 */
#pragma once

#include "Game/Levels/Movers/Climber.h"
#include "Game/Levels/Movers/Collectible.h"
#include "LevelEditor/Board/Mechanics/FieldListInspectorController.h"
#include "MatchGame/Mechanics/Areas/Liquid.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

// The inspectors for mechanics that are configured with a few numbers and switches.
namespace LevelEditor {

// The level of a liquid, and by how much it rises and falls. Levels are shown in rows, or in hundredths of a row if the
// board editor allows that.
class LiquidConfigInspectorController final : public FieldListInspectorController<MatchGame::LiquidConfigDefinition> {
public:
    static void Describe(TypeDescription<LiquidConfigInspectorController> type);

protected:
    // The caller uses the span after the call has returned, so it must refer to static storage.
    std::span<const Setting> Settings() const override;
    std::string_view TooltipSection() const override { return "MechConfigLiquid"; }
    // Must agree with RangeOf on the units: if a slider ends at 12 rows, the unit has to turn 12
    // into 1200 hundredths. Numbers that aren't levels, such as the turn timer, are stored as
    // shown.
    int32_t UnitOf(const Setting &setting) const override { return setting.isLevel ? liquidLevelGranularity() : 1; }
    Vector2Int RangeOf(const Setting &setting) const override;

private:
    // A missing config counts as no, so levels are then shown in whole rows.
    bool AllowsPartsOfRows() const {
        return boardInspectorConfig && boardInspectorConfig->boardInspectorUiSettings.allowPartialLiquidLevels;
    }
    // Stored units per shown unit. A stored 300 hundredths shows as 3 in whole rows, and as 300
    // when parts of rows are allowed.
    int32_t liquidLevelGranularity() const {
        return AllowsPartsOfRows() ? 1 : MatchGame::LiquidConfigDefinition::FIXED_POINT_CONVERSION;
    }
};

// Switches the newer mechanics of a level on and off, such as tappable breakers.
class AlternateShapeSetConfigInspectorController final
    : public FieldListInspectorController<MatchGame::AlternateShapeSetConfigDefinition> {
public:
    // Fields are looked up by these exact strings, including the single p in "Tapable".
    static constexpr std::string_view FIELD_SEEKER_COMBINE_ENABLED = "Seeker Combine Enabled";
    static constexpr std::string_view TAPABLE_BREAKERS_ENABLED = "Tapable Breakers Enabled";
    static constexpr std::string_view RAINBOW_ENHANCEMENTS_ENABLED = "Rainbow Enhancements Enabled";

    static void Describe(TypeDescription<AlternateShapeSetConfigInspectorController> type);

protected:
    std::span<const Setting> Settings() const override;
    std::string_view TooltipSection() const override { return "MechConfigAlternateShapeSet"; }
};

// Edits three settings without ranges or units of their own, so the defaults of the base class
// apply.
class ClimberConfigInspectorController final : public FieldListInspectorController<Tarrowby::ClimberConfigDefinition> {
public:
    static constexpr std::string_view FIELD_NUM_START = "Num Start";
    static constexpr std::string_view FIELD_MAX_ACTIVE = "Max Active";
    static constexpr std::string_view FIELD_SPAWNINTERVAL = "Spawn Interval";

    static void Describe(TypeDescription<ClimberConfigInspectorController> type);

protected:
    std::span<const Setting> Settings() const override;
    std::string_view TooltipSection() const override { return "MechConfigClimber"; }
};

// Works like the climber inspector, but has a setting for spawning after a collect in place of the
// limit on active ones.
class CollectibleConfigInspectorController final
    : public FieldListInspectorController<Tarrowby::CollectibleConfigDefinition> {
public:
    static constexpr std::string_view FIELD_NUM_START = "Num Start";
    static constexpr std::string_view FIELD_SPAWNINTERVAL = "Spawn Interval";
    static constexpr std::string_view FIELD_SPAWN_AFTER_COLLECT = "Spawn After Collect";

    static void Describe(TypeDescription<CollectibleConfigInspectorController> type);

protected:
    std::span<const Setting> Settings() const override;
    std::string_view TooltipSection() const override { return "MechConfigCollectible"; }
};

}
