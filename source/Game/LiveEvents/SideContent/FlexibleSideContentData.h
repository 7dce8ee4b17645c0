#pragma once

#include "Game/EventKit/Components/RandomLevelPoolComponent.h"

#include "Hostside/Drawing/Material.h"

// What designers set for an event with its own levels.
namespace Tarrowby {

struct FlexibleSideContentConstants {
    // Keys of the definition's data.
    static constexpr std::string_view DURATION = "duration";
    static constexpr std::string_view CONSECUTIVE_WIN = "consecutiveWin";
    static constexpr std::string_view THEME_ASSET_GUID = "theme_asset_guid";
    static constexpr std::string_view THEME_BUNDLE = "theme_bundle";
    static constexpr std::string_view ALLOW_RETRIES = "allowRetries";
    static constexpr std::string_view SINGLE_WIN = "singleWin";
    static constexpr std::string_view EVENT_TRIGGERS = "eventTriggers";
    static constexpr std::string_view TRIGGER_TYPE = "type";
    static constexpr std::string_view TRIGGER_POINT = "point";
    static constexpr std::string_view LEVEL_POOL = "levelPool";
    static constexpr std::string_view DYNAMIC_ASSET_BUNDLES = "dynamicAssetBundles";
    static constexpr std::string_view BADGE_SPRITE_KEY = "badgeSpriteKey";
    static constexpr std::string_view POPUP_SPRITE_KEY = "popupSpriteKey";
    static constexpr std::string_view MEP_BACKGROUND_KEY = "mepBackgroundKey";
    static constexpr std::string_view LEVEL_BADGE_KEY = "levelBadgeKey";
    static constexpr std::string_view BANNER_COLOR = "bannerColor";
    static constexpr std::string_view PROGRESS_COORDINATOR_CONFIG = "progressCoordinatorConfig";

    // Keys of the event's state.
    static constexpr std::string_view START_TIME = "startTime";
    static constexpr std::string_view CURRENT_ROUND = "currentRound";
    static constexpr std::string_view START_POPUP_SEEN = "startPopupSeen";

    static constexpr std::string_view THEME_DATA_ASSET_NAME = "FlexibleSideContentThemeData";

    // Keys of the translation.
    static constexpr std::string_view STAGE_LOC_KEY = "all_stage_number";
    static constexpr std::string_view START_SCREEN_DESC_KEY = "flexibleSideContent_startDescription";
    static constexpr std::string_view END_SCREEN_DESC_WIN_KEY = "flexibleSideContent_eventEnd_nonReplayablePopup";
    static constexpr std::string_view END_SCREEN_DESC_LOSE_KEY = "flexibleSideContent_MEP_startOver";
    static constexpr std::string_view END_SCREEN_DESC_TIMEOUT_KEY =
        "flexibleSideContent_eventEnd_replayablePopup_timeOver";
    static constexpr std::string_view LEVELS_TO_REWARD_KEY = "{0} levels_to_reward";
    static constexpr std::string_view MILE_STONE_KEY = "flexibleSideContent_MEP_milestoneReward";
};

// A streak of wins or losses that starts the event. The fields are those of a TriggerCondition.
struct FlexibleSideContentTrigger {
    std::string Type;
    int32_t Point = 0;

    static void Describe(TypeDescription<FlexibleSideContentTrigger> type);
};

// The data of the event's definition. Reading it without a duration throws a MissingKeyError.
struct FlexibleSideContentCustomData {
    // The time that a player has for the event, in milliseconds.
    int64_t Duration = 0;
    // Whether a loss leads back to the first stage. Only has an effect with AllowRetries.
    bool ConsecutiveWin = true;
    // The GUID of the FlexibleSideContentThemeData, and the bundle with this asset and its pictures. Both may be empty.
    std::string ThemeAssetGuid;
    std::string ThemeBundleName;
    // False means that a loss ends the event.
    bool AllowRetries = false;
    // Each of these can start the event. Without any it has to be started by other means.
    std::vector<FlexibleSideContentTrigger> Triggers;
    // The levels to pick from in each stage. Their keys are the stages' numbers: "1", "2" and so on.
    std::vector<LevelPoolEntry> LevelPool;
    // The asset bundles that must be on the device before the event is shown.
    std::vector<std::string> DynamicAssetBundles;

    // These are read, but not used.
    bool SingleWin = false;
    std::string BadgeSpriteKey;
    std::string PopupSpriteKey;
    std::string MepBackgroundKey;
    std::string LevelBadgeKey;
    std::string BannerColor;

    void ReadRest(const Dictionary &data);
    static void Describe(TypeDescription<FlexibleSideContentCustomData> type);
};

// The look of one event. Where a value is empty, the look of the template stays.
class FlexibleSideContentThemeData final : public DataAsset {
public:
    WeakReference mainIcon;
    WeakReference badgeMainIcon;
    WeakReference loadingBackground;
    WeakReference canvasBackground;
    WeakReference titleBarImage;
    WeakReference stageMainIcon;
    WeakReference stageMainIconCompleted;
    WeakReference startPopupBacking;
    WeakReference infoInstructionImage;
    // The background of the event's banner in the popup before a level.
    WeakReference preLevelStripedBg;
    WeakReference desperateBuyBgOverride;

    // Keys of the translation.
    std::string titleBarTitleKey;
    std::string infoScreenTitleKey;

    Color backgroundColor = Color::White;
    Color headerColor = Color::White;
    Color titleTextColor = Color::White;
    Color titleTextOutlineColor = Color::White;
    Color accentColor = Color::White;

    // If mainTextMaterial is null, the title keeps not only the template's look, but also its text.
    Ref<Material> mainTextMaterial;
    Ref<Material> secondaryTextMaterial;
    bool shouldCurve = false;

    static void Describe(TypeDescription<FlexibleSideContentThemeData> type);
};

}
