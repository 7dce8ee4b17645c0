#pragma once

#include "Game/Hud/Banners/InGameBannerBinders.h"
#include "Game/Themes/ThemedImage.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class DadavUvoriThemeData;
class IDadavUvoriQuestModel;

// The pictures that the screens of the streak race share.
class DadavUvoriSharedAssets final : public DataAsset {
public:
    Sprite *CurrentDonutSprite(const IDadavUvoriQuestModel &model) const;

    static void Describe(TypeDescription<DadavUvoriSharedAssets> type);

private:
    // By the task.
    std::vector<Ref<Sprite>> donutSprites;
    Ref<Sprite> donutDuelDonutSprite;
};

// Tells at the start of a level that it counts for the streak race, with the donut that is raced for.
class DadavUvoriInLevelBannerBinder final : public DropDownInGameBannerBinder {
public:
    static constexpr std::string_view bannerTextKey = "donut_break_in_level_banner";

    void Animate(const Action &onAnimComplete) override;

    static void Describe(TypeDescription<DadavUvoriInLevelBannerBinder> type);

private:
    void SetupImage();
    void SetupText() const;
    void BindThemeData(DadavUvoriThemeData *themeData);

    Ref<Image> donutImage;
    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    Ref<Label> bannerText;
    ThemedImage donutThemedImage;
};

}
