/*
 * Gives block components the sprite of the running theme. A binder asks the theme service for a
 * container of block pictures, and the answer comes back at once or later through a member
 * function: one only stores the sprite, the other also shows it. Both find their entry by the guid
 * from VariantGuid, so that must be available before a request is made. Showing goes through the
 * virtual Show, which lets a derived binder fill further targets. Without a service, container or
 * entry, the component keeps the look it has.
 */
#include "Game/Themes/BlockThemeBinders.h"

#include "Game/Themes/IThemeService.h"
#include "Game/Themes/LevelThemeData.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Data selects which container is loaded, and take selects what the binder does with it. The typed
// pointer converts to the common base class in the call, so one pair of member functions serves
// both blocks and tiles. A null container is passed on, and take has to handle it.
template <typename Data>
static void RequestBlockTheme(AbstractBlockThemeBinder *binder,
                              void (AbstractBlockThemeBinder::*take)(const AbstractBlockThemeData *)) {
    if (const Norvex::ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer<Data>({binder, [binder, take](Data *data) { (binder->*take)(data); }});
}

// The request may be answered during the call, so the field is read again afterwards. If the
// answer comes later, this call returns null and a later one returns the sprite. As long as
// nothing is stored, each call makes a new request.
Sprite *AbstractBlockThemeBinder::ThemedBlockSprite() {
    if (!themedBlockSprite)
        SetThemedBlockSprite();
    return themedBlockSprite.Get();
}

void AbstractBlockThemeBinder::SetThemedBlockSprite(Sprite *sprite) { themedBlockSprite = sprite; }

void AbstractBlockThemeBinder::SetThemedBlockSprite() {
    RequestBlockTheme<BlockThemeData>(this, &AbstractBlockThemeBinder::SetThemedBlockSpriteInternal);
}

// Without a container or an entry the stored sprite stays. An entry whose BlockSprite is null does
// overwrite it with null, unlike in SetThemeData.
void AbstractBlockThemeBinder::SetThemedBlockSpriteInternal(const AbstractBlockThemeData *data) {
    if (const auto *variant = data ? data->GetEventDataVariant(VariantGuid()) : nullptr)
        themedBlockSprite = variant->BlockSprite;
}

void AbstractBlockThemeBinder::CheckThemeContent() {
    RequestBlockTheme<BlockThemeData>(this, &AbstractBlockThemeBinder::SetThemeData);
}

// Only the container class differs from the base version. Lookup, storing and showing are
// inherited.
void BlockTileThemeBinder::CheckThemeContent() {
    RequestBlockTheme<BlockTileThemeData>(this, &AbstractBlockThemeBinder::SetThemeData);
}

void AbstractBlockThemeBinder::SetThemeData(const AbstractBlockThemeData *data) {
    const auto *variant = data ? data->GetEventDataVariant(VariantGuid()) : nullptr;
    if (!variant)
        return;
    // An entry without a sprite may still change the scale below, so this isn't a reason to
    // return.
    if (variant->BlockSprite) {
        // The atlas is optional. If there is one, it is registered before the sprite is handed to
        // the renderer.
        if (SpriteAtlas *atlas = data->GetSpriteAtlas())
            Norvex::ServiceRef<ISpriteService>()->RegisterSpriteAtlas(*atlas);
        themedBlockSprite = variant->BlockSprite;
        Show(*themedBlockSprite);
    }
    // The scale is set, not multiplied onto the present one: 1.5 gives (1.5, 1.5, 1.5) whatever it
    // was before. Zero or less leaves the transform alone, while the default of 1 does write (1,
    // 1, 1).
    if (variant->SpriteScale > 0 && blockSpriteRenderer)
        blockSpriteRenderer->GetTransform()->SetLocalScale(Vector3::One * variant->SpriteScale);
}

void AbstractBlockThemeBinder::Show(Sprite &sprite) const {
    if (blockSpriteRenderer)
        blockSpriteRenderer->SetSprite(&sprite);
}

// SetThemeData gets here through the virtual call. Each target is optional, and all that are set
// receive the same sprite.
void BlockThemeBinder::Show(Sprite &sprite) const {
    AbstractBlockThemeBinder::Show(sprite);
    if (blockImage)
        blockImage->SetSprite(&sprite);
    if (blockPS)
        blockPS->Main().sprite = &sprite;
}

// The cast gives null for a component that doesn't implement the interface. The result is kept
// because VariantGuid reads the guid through it.
bool BlockThemeBinderNoReference::CheckReferenceDataAccessor() {
    accessor = DynamicCast<IBinderReferenceDataAccessor>(referenceDataAccessor);
    return bool(accessor);
}

// Replaces the base version, which would request the theme straight away. The accessor must be
// found first, or the lookup would have no guid. The renderer is the only target that this class
// shows a sprite on, so without one no request is made.
void BlockThemeBinderNoReference::OnCreated() {
    if (blockSpriteRenderer && CheckReferenceDataAccessor())
        CheckThemeContent();
}

void AbstractBlockThemeBinder::Describe(TypeDescription<AbstractBlockThemeBinder> type) {
    type.Base<Component>().Fields<&AbstractBlockThemeBinder::blockSpriteRenderer>();
}
void BlockThemeBinder::Describe(TypeDescription<BlockThemeBinder> type) {
    type.Base<AbstractBlockThemeBinder>()
        .Field<&BlockThemeBinder::weakReference>("_weakReference")
        .Fields<&BlockThemeBinder::blockImage, &BlockThemeBinder::blockPS>();
}
void BlockTileThemeBinder::Describe(TypeDescription<BlockTileThemeBinder> type) { type.Base<BlockThemeBinder>(); }
void BlockThemeBinderNoReference::Describe(TypeDescription<BlockThemeBinderNoReference> type) {
    type.Base<AbstractBlockThemeBinder>().Fields<&BlockThemeBinderNoReference::referenceDataAccessor>();
}
DESCRIBED_TYPE(BlockThemeBinder, "Tarrowby.UI.Components.Board.BlockThemeBinder")
DESCRIBED_TYPE(BlockTileThemeBinder, "Tarrowby.UI.Components.Board.BlockTileThemeBinder")
DESCRIBED_TYPE(BlockThemeBinderNoReference, "Tarrowby.UI.Components.Board.BlockThemeBinderNoReference")

}
