#pragma once

#include "Game/Hud/Banners/InGameBannerBinders.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriSharedAssets.h"
#include "Game/Themes/ThemedImage.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class DadavUvoriThemeData;

// Tells at the start of a level that it counts for the doughnut race, with a picture of the doughnut.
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
