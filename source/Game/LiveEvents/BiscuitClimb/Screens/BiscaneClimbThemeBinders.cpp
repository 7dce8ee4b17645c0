#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteRenderer.h"

// These components give the climb the season's look, if there is a season.
namespace Tarrowby {

using namespace Norvex;

class BaseBiscaneClimbThemeBinder : public AbstractThemeBinder<BiscaneClimbThemeData> {
protected:
    // True while the player climbs the tiers, false during the champions' climb.
    static bool PassesBiscaneClimbNotChampionCheck() {
        const auto *climb = FindFirstActiveQuest<IBiscaneClimbQuestModel>();
        const auto *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
        return tier && tier->SubQuestModelType() != BiscaneClimbSubQuestType::Champion;
    }
};

// Gives all pictures of the climb's biscuit the season's look, except during the champions' climb.
class BiscaneClimbBiscaneThemeBinder final : public BaseBiscaneClimbThemeBinder {
    using Self = BiscaneClimbBiscaneThemeBinder;

public:
    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>().Fields<&Self::allBiscaneThemedImages, &Self::spriteRenderer>();
    }

private:
    void BindThemeData(BiscaneClimbThemeData *themeData) override {
        if (!themeData || !themeData->originalBiscaneSprite)
            return;
        const bool isSeasonal = themeData->seasonalBiscaneSprite && PassesBiscaneClimbNotChampionCheck();
        BindBiscaneSprites(isSeasonal ? themeData->seasonalBiscaneSprite.Get()
                                      : themeData->originalBiscaneSprite.Get());
    }
    void BindBiscaneSprites(Sprite *sprite) {
        for (ThemedImage &image : allBiscaneThemedImages)
            image.BindSprite(sprite);
        if (spriteRenderer)
            spriteRenderer->SetSprite(sprite);
    }

    std::vector<ThemedImage> allBiscaneThemedImages;
    Ref<SpriteRenderer> spriteRenderer;
};
DESCRIBED_TYPE(BiscaneClimbBiscaneThemeBinder, "Tarrowby.BiscaneClimbBiscaneThemeBinder")

// Colours the row of the tiers, the background of each tier, and the frame around the current one.
class BiscaneClimbTiersThemeBinder final : public BaseBiscaneClimbThemeBinder {
    using Self = BiscaneClimbTiersThemeBinder;

public:
    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>().Fields<&Self::rowBgImage, &Self::tierBgImages, &Self::tierBorderImage>();
    }

private:
    void BindThemeData(BiscaneClimbThemeData *themeData) override {
        if (themeData)
            SetColors(themeData->rowBgColor, themeData->tierBgColors, themeData->tierBorderColor);
    }
    // The tiers keep their colours unless the theme has one for each tier.
    void SetColors(const Color &rowBg, const std::vector<Color> &tierBgColors, const Color &tierBorder) const {
        if (rowBgImage)
            rowBgImage->SetColor(rowBg);
        for (size_t i = 0; tierBgColors.size() == tierBgImages.size() && i < tierBgColors.size(); ++i)
            tierBgImages[i]->SetColor(tierBgColors[i]);
        if (tierBorderImage)
            tierBorderImage->SetColor(tierBorder);
    }

    Ref<Image> rowBgImage;
    std::vector<Ref<Image>> tierBgImages;
    Ref<Image> tierBorderImage;
};
DESCRIBED_TYPE(BiscaneClimbTiersThemeBinder, "Tarrowby.BiscaneClimbTiersThemeBinder")

}
