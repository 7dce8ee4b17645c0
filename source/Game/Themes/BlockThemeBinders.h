#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class Image;
class ParticleSystem;
class Sprite;
class SpriteRenderer;
}

// On the templates of blocks, tiles and effects of boosters: they take the season's picture when they are made. What
// is there already keeps its look when a theme begins.
namespace Tarrowby {

class AbstractBlockThemeData;

// A component that knows under which template a theme lists the picture for its own.
class IBinderReferenceDataAccessor {
public:
    virtual ~IBinderReferenceDataAccessor() = default;
    virtual const WeakReference &BindReference() const = 0;
};

class AbstractBlockThemeBinder : public Component {
public:
    // Also of a template. None while the theme has none, or is not loaded yet.
    Sprite *ThemedBlockSprite();
    void SetThemedBlockSprite(Sprite *sprite);
    // Asks the theme for it, and restyles nothing.
    void SetThemedBlockSprite();
    void SetThemedBlockSpriteInternal(const AbstractBlockThemeData *data);

    // Asks the theme, and restyles.
    virtual void CheckThemeContent();
    void SetThemeData(const AbstractBlockThemeData *data);

    static void Describe(TypeDescription<AbstractBlockThemeBinder> type);

protected:
    void OnCreated() override { CheckThemeContent(); }
    // Empty where there is none.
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

    // Of its own template.
    WeakReference weakReference;
    Ref<Image> blockImage;
    Ref<ParticleSystem> blockPS;
};

class BlockTileThemeBinder final : public BlockThemeBinder {
public:
    void CheckThemeContent() override;

    static void Describe(TypeDescription<BlockTileThemeBinder> type);
};

// Another component of the template has the reference.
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
