/*
 * Dresses a popup in the images and colours of a theme. BindThemeData is the entry: without theme
 * data it clears the images, otherwise it handles straws, chalkboards and background one after
 * another. Each part is checked by itself, so a theme that lacks one still gets the others.
 */
#include "Game/Themes/StoreThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Gives Rira's popup the look of the current theme.
class RiraThemeBinder final : public AbstractThemeBinder<RiraThemeData> {
public:
    static void Describe(TypeDescription<RiraThemeBinder> type) {
        using Self = RiraThemeBinder;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::strawImages, &Self::chalkboardObjs, &Self::chalkboardDecorations, &Self::backgroundObj,
                    &Self::background>();
    }

protected:
    void BindThemeData(RiraThemeData *themeData) override {
        if (!themeData)
            return ShowUsualLook();
        BindStraws(*themeData);
        if (themeData->chalkboardDecoration) {
            // Pairs objects and decorations by index. With 4 objects and 3 decorations the first
            // three are shown and the fourth is switched off.
            for (size_t i = 0; i < chalkboardObjs.size(); ++i) {
                chalkboardObjs[i]->SetActive(i < chalkboardDecorations.size());
                if (i < chalkboardDecorations.size())
                    chalkboardDecorations[i].BindSprite(themeData->chalkboardDecoration.Get());
            }
        }
        // The object is switched off when the theme has no tiled background, so no image of an
        // earlier theme stays visible.
        backgroundObj->SetActive(bool(themeData->tiledBackground));
        if (themeData->tiledBackground)
            background.BindSprite(themeData->tiledBackground.Get());
    }

private:
    void BindStraws(const RiraThemeData &themeData) {
        const size_t count = strawImages.size();
        // Both lists must match the number of straws, since the loop below uses one index for all
        // three. On a mismatch no straw is changed, which avoids a mixed look and reads past the
        // end.
        if (themeData.strawSprites.size() != count || themeData.strawColors.size() != count) {
            Norvex::Services::GetLogger<RiraThemeBinder>().Error("Theming data mismatch for Rira straws");
            return;
        }
        for (size_t i = 0; i < count; ++i)
            strawImages[i].BindSpriteAndColor(themeData.strawSprites[i].Get(), true, themeData.strawColors[i]);
    }
    // Shows the popup without a theme's images.
    void ShowUsualLook() {
        for (ThemedImage &image : strawImages)
            image.BindSprite(nullptr);
        for (ThemedImage &image : chalkboardDecorations)
            image.BindSprite(nullptr);
        background.BindSprite(nullptr);
    }

    std::vector<ThemedImage> strawImages;
    std::vector<Ref<SceneObject>> chalkboardObjs;
    std::vector<ThemedImage> chalkboardDecorations;
    Ref<SceneObject> backgroundObj;
    ThemedImage background;
};
DESCRIBED_TYPE(RiraThemeBinder, "Tarrowby.RiraThemeBinder")

}
