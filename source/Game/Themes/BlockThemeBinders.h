#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class Image;
class ParticleSystem;
class Sprite;
class SpriteRenderer;
}

// These components give blocks, tiles and booster effects the season's picture when they are made. Those already there
// keep their look when a theme begins.
namespace Tarrowby {

class AbstractBlockThemeData;

// A component that knows the template of the block that it shows. By this template, a theme finds the block's picture.
class IBinderReferenceDataAccessor {
public:
    virtual ~IBinderReferenceDataAccessor() = default;
    virtual const WeakReference &BindReference() const = 0;
};

class AbstractBlockThemeBinder : public Component {
public:
    // The sprite that the theme has for this block. Null if it has none, or isn't loaded yet. Can be called on a
    // template.
    Sprite *ThemedBlockSprite();
    void SetThemedBlockSprite(Sprite *sprite);
    // Stores the theme's sprite as soon as the theme is loaded, without showing it.
    void SetThemedBlockSprite();
    void SetThemedBlockSpriteInternal(const AbstractBlockThemeData *data);

    // Stores and shows the theme's sprite as soon as the theme is loaded.
    virtual void CheckThemeContent();
    void SetThemeData(const AbstractBlockThemeData *data);

    static void Describe(TypeDescription<AbstractBlockThemeBinder> type);

protected:
    void OnCreated() override { CheckThemeContent(); }
    // The guid of the template under which the theme lists the sprite; may be empty.
    virtual std::string VariantGuid() const = 0;
    virtual void Show(Sprite &sprite) const;

    Ref<SpriteRenderer> blockSpriteRenderer;

private:
    Ref<Sprite> themedBlockSprite;
};

class BlockThemeBinder : public AbstractBlockThemeBinder {
public:
    const WeakReference &BindReference() const { return weakReference; }

    static void Describe(TypeDescription<BlockThemeBinder> type);

private:
    std::string VariantGuid() const override { return weakReference.GUID(); }
    void Show(Sprite &sprite) const override;

    // A reference to the template that this component is on.
    WeakReference weakReference;
    Ref<Image> blockImage;
    Ref<ParticleSystem> blockPS;
};

class BlockTileThemeBinder final : public BlockThemeBinder {
public:
    void CheckThemeContent() override;

    static void Describe(TypeDescription<BlockTileThemeBinder> type);
};

// Shows the theme's sprite for a block. It has no reference to the block's template, but gets it from another
// component.
class BlockThemeBinderNoReference final : public AbstractBlockThemeBinder {
public:
    bool CheckReferenceDataAccessor();

    static void Describe(TypeDescription<BlockThemeBinderNoReference> type);

private:
    void OnCreated() override;
    std::string VariantGuid() const override { return accessor ? accessor->BindReference().GUID() : ""; }

    Ref<Component> referenceDataAccessor;
    Ref<IBinderReferenceDataAccessor> accessor;
};

}
