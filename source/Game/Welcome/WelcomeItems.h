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

// The base classes of all that the welcome screen shows. Instances are reused for other events and layouts.
namespace Tarrowby {

// The event or achievement that an item shows. Achievements are made anew when the player's state is replaced, as by
// the backend's first answer: then Get returns the new one.
class ShownModel {
public:
    ShownModel &operator=(Norvex::IComponentHolder *newModel);
    // Null if the model is gone.
    Norvex::IComponentHolder *Get() const;
    // One of the model's components; null without a model.
    template <typename T>
    T *GetComponent() const {
        const auto *present = Get();
        return present ? present->GetComponent<T>() : nullptr;
    }

private:
    mutable Ref<Norvex::IComponentHolder> model;
    std::string achievementId;
};

// A tile or banner of the welcome screen. While it is enabled, it is bound to the data of the section that it lies in.
class WelcomeItem : public Norvex::AbstractBindableComponent, public Norvex::IPooledObject {
public:
    ~WelcomeItem() override;

    // The template's outermost object: Host(), unless designers name another.
    SceneObject *ContentRoot() const override { return contentRoot ? contentRoot.Get() : Host(); }
    // Called before the item is given back to its pool.
    virtual void Forget() {}

    static void Describe(TypeDescription<WelcomeItem> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Brings back the pictures and texts that designers gave the template, for events that have none of their own.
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
    // Gives the item the data to show. Called again whenever the item is reused.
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
    // The layout from Setup; null if the configuration has changed since.
    template <typename T>
    const T *LayoutAs() const {
        return static_cast<const T *>(layoutData.Get());
    }
    // Shows the sprite in the image once it is loaded. False if the key names no sprite.
    bool ShowSprite(const Ref<Image> &image, const std::string &key, bool enableOnArrival = true);
    // Like ShowSprite, but switches the image off if there is no sprite.
    void ShowSpriteOrNothing(const Ref<Image> &image, const std::string &key);

    Ref<WelcomeFeaturedItemLayout> layoutData;
};

// Returns the layout as the class that a banner needs. Throws a CastError if it is of another class.
template <typename T>
T &RequireLayout(WelcomeFeaturedItemLayout &layout) {
    if (T *wanted = dynamic_cast<T *>(&layout))
        return *wanted;
    throw CastError("The layout " + layout.featuredLayoutId + " is not a " + Type::Of<T>().FullName());
}

}
