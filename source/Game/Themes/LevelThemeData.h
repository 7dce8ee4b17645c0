#pragma once

#include "Game/Themes/ThemeData.h"

#include "Engine/Utilities/Validators.h"
#include "Hostside/Drawing/SpriteLibrary.h"

// What a theme changes in a level.
namespace Tarrowby {

// The screen around the board, and its chef.
class LevelCanvasThemeData final : public DataAsset {
public:
    Ref<Sprite> backgroundSprite;
    Ref<Sprite> monthlyThemeSprite;
    Ref<Sprite> movesSprite;
    Ref<Sprite> goalsSprite;
    Ref<Sprite> topBgSprite;
    Ref<Sprite> movesBannerSprite;
    Ref<Sprite> goalsBannerSprite;
    Ref<Sprite> counterSprite;
    Ref<Sprite> landscapeCounterSprite;
    Ref<Sprite> landscapeCounterTopSprite;
    Ref<Sprite> ruloTopHudBG;
    Ref<Material> chefHat;
    Ref<Material> chefBody;
    Ref<Material> chefBowtie;
    Ref<Material> chefOther;

    static void Describe(TypeDescription<LevelCanvasThemeData> type);
};

// Borders for upright (V) and wide (H) screens.
class GameHUDThemeData final : public DataAsset {
public:
    enum class Template : int32_t { None, GameHUDBorderV, GameHUDBorderH, GameHUDTopV, GameHUDTopH, GameHUDTopper };

    Ref<SceneObject> gameHUDBorderV;
    Ref<SceneObject> gameHUDTopV;
    Ref<SceneObject> gameHUDBorderH;
    Ref<SceneObject> gameHUDTopH;
    Ref<SceneObject> gameHUDTopper;

    static void Describe(TypeDescription<GameHUDThemeData> type);
};

// A theme's own pictures for blocks or tiles.
class AbstractBlockThemeData : public DataAsset {
public:
    struct EventData {
        WeakReference blockThemeTemplate;
        Ref<Sprite> BlockSprite;
        float SpriteScale = 1;
        static void Describe(TypeDescription<EventData> type);
    };

    Ref<Hostside::SpriteAtlas> SpriteAtlas;
    std::vector<EventData> eventDataVariants;

    Hostside::SpriteAtlas *GetSpriteAtlas() const { return SpriteAtlas.Get(); }
    // Finds the entry by the guid of the block's template; may be null.
    const EventData *GetEventDataVariant(std::string_view guid) const;

    static void Describe(TypeDescription<AbstractBlockThemeData> type);
};

class BlockThemeData final : public AbstractBlockThemeData {
public:
    static void Describe(TypeDescription<BlockThemeData> type);
};

class BlockTileThemeData final : public AbstractBlockThemeData {
public:
    static void Describe(TypeDescription<BlockTileThemeData> type);
};

// Somebody who celebrates in place of the chef, while a condition holds.
struct ThemeIconDefinition {
    Ref<SceneObject> themeIconTemplate;
    Ref<Norvex::AssetValidator> validator;

    bool CanShow() const { return validator && validator->IsValid(); }
    SceneObject *ThemeIconTemplate() const { return themeIconTemplate.Get(); }
    static void Describe(TypeDescription<ThemeIconDefinition> type);
};

class WinCelebrationThemeData final : public DataAsset {
public:
    Ref<SceneObject> RuloTemplate;
    Ref<SceneObject> GoldMedalTemplate;
    Ref<Material> ParticleMaterial;
    Ref<SpriteLibraryAsset> DefaultThemeSpriteLibrary;
    std::vector<ThemeIconDefinition> themeIconDefinitions;

    // The template of the first icon that can be shown, or else that of the chef.
    SceneObject *GetThemeTemplate() const;

    static void Describe(TypeDescription<WinCelebrationThemeData> type);
};

}
