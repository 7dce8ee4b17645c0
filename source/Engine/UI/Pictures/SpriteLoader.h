#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"

#include <deque>

namespace Norvex {

// It is a Target.
class ISpriteConsumer {
public:
    virtual ~ISpriteConsumer() = default;
    virtual const WeakReference &LoadingAsset() const = 0;
    // None where it could not be loaded.
    virtual void SpriteLoadComplete(Sprite *sprite) = 0;
};

// Loads the pictures of many views, such as the rows of a list: in the order of asking, and only a few at a time.
class SpriteLoader final : public Target, public IUpdateReceiver {
public:
    int32_t MaxLoadingCount = 4;

    // Only a consumer's latest request is answered.
    void Load(ISpriteConsumer &consumer);
    void OnUpdate() override { TryStart(); }

private:
    struct Request {
        Ref<ISpriteConsumer> consumer;
    };

    void TryStart();
    void LoadComplete(Sprite *sprite, const std::shared_ptr<Request> &request);
    void UpdateWhileBusy();

    std::vector<std::shared_ptr<Request>> active;
    std::deque<Ref<ISpriteConsumer>> pending;
    bool isUpdated = false;
};

// Fetches its image's picture when it is bound, and shows a pale stand-in until then.
class ImageSpriteBindingComponent final : public AbstractBindableComponent, public ISpriteConsumer {
public:
    // Whoever owns the image sets both before it is bound. Without a shared loader it makes one.
    WeakReference Sprite;
    std::shared_ptr<Norvex::SpriteLoader> SpriteLoader;

    void Bind() override;
    void Unbind() override;
    const WeakReference &LoadingAsset() const override { return Sprite; }
    void SpriteLoadComplete(Hostside::Sprite *sprite) override;

    static void Describe(TypeDescription<ImageSpriteBindingComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Image> image;
    Ref<Hostside::Sprite> defaultSprite;
    // What is on its way.
    std::optional<WeakReference> loading;
};

}
