#pragma once

#include "Game/Welcome/WelcomeFeaturedLayouts.h"

#include "Engine/Assets/PooledFactory.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/ComponentHolder.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Drawing/Sprite.h"

namespace Hostside {
class Image;
class Label;
}

// The bases of all that the welcome screen shows. Instances are used again, for other events and layouts.
namespace Tarrowby {

// The event or achievement that an item shows. Achievements are made anew when the player's state is replaced, as the
// first answer of the backend may do: then the new one takes the place of the old.
class ShownModel {
public:
    ShownModel &operator=(Norvex::IComponentHolder *newModel);
    // None where it has gone.
    Norvex::IComponentHolder *Get() const;
    // Of its components; none without a model.
    template <typename T>
    T *GetComponent() const {
        const auto *present = Get();
        return present ? present->GetComponent<T>() : nullptr;
    }

private:
    mutable Ref<Norvex::IComponentHolder> model;
    std::string achievementId;
};

// It is bound by its section for as long as it takes part.
class WelcomeItem : public Norvex::AbstractBindableComponent, public Norvex::IPooledObject {
public:
    ~WelcomeItem() override;

    // The outermost object of its template; its own where designers name none.
    SceneObject *ContentRoot() const override { return contentRoot ? contentRoot.Get() : Host(); }
    // Before it is given back.
    virtual void Forget() {}

    static void Describe(TypeDescription<WelcomeItem> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // What designers gave the template. An event that brings none of its own is shown with these, whatever was shown
    // before it.
    void RestoreLook(std::initializer_list<Image *> images, std::initializer_list<Label *> labels);

private:
    Ref<SceneObject> contentRoot;
    Ref<Norvex::IComponentBinder> section;
    std::vector<std::pair<Ref<Image>, Ref<Sprite>>> ownSprites;
    std::vector<std::pair<Ref<Label>, std::string>> ownTexts;
};

template <typename T>
class TypedWelcomeItem : public WelcomeItem {
public:
    // At each use.
    virtual void Setup(T &data) = 0;

protected:
    Norvex::IComponentBinder *FindBinder() const override { return FindBinderOf<T>(); }
};

// A banner of the carousel.
class WelcomeFeaturedItem : public TypedWelcomeItem<WelcomeFeaturedItemLayout>, public IPointerClickHandler {
public:
    void Setup(WelcomeFeaturedItemLayout &layout) override { layoutData = &layout; }
    void Unbind() override {}
    void OnPointerClick(PointerEvent &) override {}

    static void Describe(TypeDescription<WelcomeFeaturedItem> type);

protected:
    // None where the configuration has changed since.
    template <typename T>
    const T *LayoutAs() const {
        return static_cast<const T *>(layoutData.Get());
    }
    // Shown in the image when it has come. False where the key names no sprite.
    bool ShowSprite(const Ref<Image> &image, const std::string &key, bool enableOnArrival = true);
    // The same, and without a sprite the image is off.
    void ShowSpriteOrNothing(const Ref<Image> &image, const std::string &key);

    Ref<WelcomeFeaturedItemLayout> layoutData;
};

// For banners that show one class of layouts: another one is a CastError.
template <typename T>
T &RequireLayout(WelcomeFeaturedItemLayout &layout) {
    if (T *wanted = dynamic_cast<T *>(&layout))
        return *wanted;
    throw CastError("The layout " + layout.featuredLayoutId + " is not a " + Type::Of<T>().FullName());
}

}
