/*
 * Dresses the level effect of a collection event: on start it asks the theme service for the
 * collection theme, and Wear then sets the box picture and registers a sprite atlas. Without theme
 * data the box is bound to null and the default atlas is used.
 */
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Gives the theme's look to the effect that brings the event's pieces into a level.
class CollectionTimeEffectThemeBinder final : public Component {
public:
    static void Describe(TypeDescription<CollectionTimeEffectThemeBinder> type) {
        using Self = CollectionTimeEffectThemeBinder;
        type.Base<Component>().Fields<&Self::boxImage, &Self::defaultSpriteAtlas>();
    }

protected:
    void OnStart() override {
        Norvex::ServiceRef<IThemeService>()->LoadThemeDataContainer(
            Delegate(this, &CollectionTimeEffectThemeBinder::Wear));
    }

private:
    void Wear(CollectionTimeThemeData *theme) {
        boxImage.BindSprite(theme ? theme->CanvasEffectBox.Get() : nullptr);
        const Norvex::ServiceRef<ISpriteService> sprites;
        if (!sprites)
            return;
        // The default atlas is loaded only if the theme brings none, and an empty reference loads
        // nothing.
        if (theme && theme->SpriteAtlas)
            sprites->RegisterSpriteAtlas(*theme->SpriteAtlas);
        else if (!defaultSpriteAtlas.IsEmpty())
            sprites->LoadAndRegisterSpriteAtlas(defaultSpriteAtlas);
    }

    ThemedImage boxImage;
    WeakReference defaultSpriteAtlas;
};
DESCRIBED_TYPE(CollectionTimeEffectThemeBinder, "Tarrowby.CollectionTimeEffectThemeBinder")

}
