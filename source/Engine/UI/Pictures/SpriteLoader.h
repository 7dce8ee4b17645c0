#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"

#include <deque>

namespace Norvex {

// Receives a sprite from a SpriteLoader. Implementations must also be a Target.
class ISpriteConsumer {
public:
    virtual ~ISpriteConsumer() = default;
    virtual const WeakReference &LoadingAsset() const = 0;
    // The sprite is null if it could not be loaded.
    virtual void SpriteLoadComplete(Sprite *sprite) = 0;
};

// Loads sprites for many views, such as the rows of a list: in the order of the requests, and only a few at a time.
class SpriteLoader final : public Target, public IUpdateReceiver {
public:
    int32_t MaxLoadingCount = 4;

    // Loads the consumer's sprite. If a consumer asks again, only its latest request is answered.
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

// Loads its image's sprite when it is bound, and shows a half-transparent default sprite until then.
class ImageSpriteBindingComponent final : public AbstractBindableComponent, public ISpriteConsumer {
public:
    // The image's owner sets these two fields before binding. Without a shared loader the component creates its own.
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
    std::optional<WeakReference> loading;
};

}
