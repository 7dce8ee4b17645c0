/*
 * Swaps the wheel's images and sprite atlas when a theme is bound. Each configured image is looked
 * up in the theme by its sprite id, then one atlas is registered: the theme's, or else the
 * default.
 */
#include "Game/Themes/MapThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Gives a wheel the look of the season.
class DailySpinnerThemeBinder final : public AbstractThemeBinder<DailySpinnerThemeData> {
public:
    static void Describe(TypeDescription<DailySpinnerThemeBinder> type);

private:
    struct ImageMapping {
        DailySpinnerSpriteId SpriteId{};
        // The type is qualified because the member has the same name and would hide it.
        Tarrowby::ThemedImage ThemedImage;
        static void Describe(TypeDescription<ImageMapping> type);
    };

    void BindThemeData(DailySpinnerThemeData *themeData) override;

    // Used when there is no theme or the theme brings no atlas. It may be empty; then no atlas is
    // registered.
    WeakReference defaultSpriteAtlas;
    std::vector<ImageMapping> images;
};

void DailySpinnerThemeBinder::BindThemeData(DailySpinnerThemeData *themeData) {
    // Static, so that the reference below stays valid and the loop needs no special case for a
    // missing theme.
    static const std::map<DailySpinnerSpriteId, Ref<Sprite>> none;
    const auto &themed = themeData ? themeData->Sprites() : none;
    for (ImageMapping &image : images) {
        const auto found = themed.find(image.SpriteId);
        // Images without a themed sprite are bound too, with null, so each one hears of the change
        // of theme.
        image.ThemedImage.BindSprite(found != themed.end() ? found->second.Get() : nullptr);
    }
    const Norvex::ServiceRef<ISpriteService> sprites;
    // The theme's atlas is at hand and only registered, while the default is a weak reference that
    // must be loaded first.
    if (themeData && themeData->SpriteAtlas())
        sprites->RegisterSpriteAtlas(*themeData->SpriteAtlas());
    else if (!defaultSpriteAtlas.IsEmpty())
        sprites->LoadAndRegisterSpriteAtlas(defaultSpriteAtlas);
}

void DailySpinnerThemeBinder::ImageMapping::Describe(TypeDescription<ImageMapping> type) {
    type.Fields<&ImageMapping::SpriteId, &ImageMapping::ThemedImage>();
}
void DailySpinnerThemeBinder::Describe(TypeDescription<DailySpinnerThemeBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&DailySpinnerThemeBinder::defaultSpriteAtlas, &DailySpinnerThemeBinder::images>();
}
DESCRIBED_TYPE(DailySpinnerThemeBinder, "Tarrowby.DailySpinnerThemeBinder")

}
