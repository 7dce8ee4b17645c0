/*
 * Lists, for each of four small configurations, the settings that its inspector shows, each as a
 * label and a pointer to a member. FieldListInspectorController walks the table to fill the list
 * from assetCopy, and again to write the values back, so a new setting needs just one more row
 * here. The liquid inspector also scales its ranges to the height of the board.
 */
#include "LevelEditor/Board/Mechanics/FieldConfigInspectors.h"

namespace LevelEditor {

// --- Liquid ---

auto LiquidConfigInspectorController::Settings() const -> std::span<const Setting> {
    using Config = MatchGame::LiquidConfigDefinition;
    // The limits of the sliders. For `level` and `change`, 1 is the height of the tallest board.
    constexpr Vector2Int level(0, 1), change(-1, 1), moves(0, 10);
    // Static, because the returned span only points at the array and would dangle if that lived on
    // the stack. The label is also the key by which a value is read back, so no two rows may share
    // one.
    static constexpr Setting settings[]{
        {"Drain Step", &Config::drainStep, level, true},   {"Drainer Toggle", &Config::drainerToggle},
        {"Fill Step", &Config::fillStep, level, true},     {"Filler Toggle", &Config::fillerToggle},
        {"Level Max", &Config::levelMax, level, true},     {"Level Min", &Config::levelMin, level, true},
        {"Level Start", &Config::levelStart, level, true}, {"Level Step", &Config::levelStep, change, true},
        {"Turn Timer", &Config::turnTimer, moves},         {"Skip First Anim", &Config::skipFirstAnim}};
    return settings;
}

// Scales level ranges from board heights to the units that are shown. With at most 12 rows, (-1,
// 1) becomes -12 to 12 in whole rows, or -1200 to 1200 in hundredths if parts of rows are allowed.
Vector2Int LiquidConfigInspectorController::RangeOf(const Setting &setting) const {
    // Without a config the limits of levels become 0 to 0, which counts as no limits, so levels
    // are then typed.
    const int32_t rows = boardInspectorConfig ? boardInspectorConfig->maxBoardSize.y : 0;
    const int32_t highest =
        AllowsPartsOfRows() ? rows * MatchGame::LiquidConfigDefinition::FIXED_POINT_CONVERSION : rows;
    return setting.isLevel ? setting.range * highest : setting.range;
}

void LiquidConfigInspectorController::Describe(TypeDescription<LiquidConfigInspectorController> type) {
    // The description names AbstractInspectorController as the base and skips the templates in
    // between, so the inherited mainListView is listed here.
    type.Base<AbstractInspectorController>().Fields<&LiquidConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(LiquidConfigInspectorController, "LevelEditor.LiquidConfigInspectorController")

// --- Alternate shape sets ---

auto AlternateShapeSetConfigInspectorController::Settings() const -> std::span<const Setting> {
    using Config = MatchGame::AlternateShapeSetConfigDefinition;
    // The type of the member picks the variant's alternative, so a bool becomes a switch without
    // the row saying so.
    static constexpr Setting settings[]{{FIELD_SEEKER_COMBINE_ENABLED, &Config::seekerCombineEnabled},
                                        {TAPABLE_BREAKERS_ENABLED, &Config::tappableBreakersEnabled},
                                        {RAINBOW_ENHANCEMENTS_ENABLED, &Config::enhanceRainbows}};
    return settings;
}

void AlternateShapeSetConfigInspectorController::Describe(
    TypeDescription<AlternateShapeSetConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&AlternateShapeSetConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(AlternateShapeSetConfigInspectorController, "LevelEditor.AlternateShapeSetConfigInspectorController")

// --- Climbers and collectibles ---

auto ClimberConfigInspectorController::Settings() const -> std::span<const Setting> {
    using Config = Tarrowby::ClimberConfigDefinition;
    // No row has a range, so numbers are typed, and the default unit of 1 shows them as they are
    // stored.
    static constexpr Setting settings[]{{FIELD_NUM_START, &Config::numStart},
                                        {FIELD_MAX_ACTIVE, &Config::maxActive},
                                        {FIELD_SPAWNINTERVAL, &Config::spawnInterval}};
    return settings;
}

void ClimberConfigInspectorController::Describe(TypeDescription<ClimberConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&ClimberConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(ClimberConfigInspectorController, "LevelEditor.ClimberConfigInspectorController")

auto CollectibleConfigInspectorController::Settings() const -> std::span<const Setting> {
    using Config = Tarrowby::CollectibleConfigDefinition;
    // Two labels also occur for the climbers. They need to be unique only within one table, as
    // each inspector reads from its own mainListView.
    static constexpr Setting settings[]{{FIELD_NUM_START, &Config::numStart},
                                        {FIELD_SPAWNINTERVAL, &Config::spawnInterval},
                                        {FIELD_SPAWN_AFTER_COLLECT, &Config::spawnAfterCollect}};
    return settings;
}

void CollectibleConfigInspectorController::Describe(TypeDescription<CollectibleConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&CollectibleConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(CollectibleConfigInspectorController, "LevelEditor.CollectibleConfigInspectorController")

}
