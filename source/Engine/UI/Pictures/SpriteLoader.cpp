/*
 * Queues sprite loads, runs at most MaxLoadingCount at a time, and shows the results on images.
 * Load appends a consumer to the queue, TryStart moves the front one to the active requests, and
 * LoadComplete frees its place. While anything waits or loads, the loader receives updates, and
 * each update starts at most one more load.
 */
#include "Engine/UI/Pictures/SpriteLoader.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

void SpriteLoader::Load(ISpriteConsumer &consumer) {
    // An earlier load runs on and keeps its place, but without a consumer its result reaches
    // nobody.
    for (const std::shared_ptr<Request> &earlier : active) {
        if (earlier->consumer == &consumer)
            earlier->consumer = nullptr;
    }
    std::erase(pending, &consumer);
    pending.emplace_back(&consumer);
    TryStart();
}

void SpriteLoader::TryStart() {
    std::erase(pending, nullptr);
    if (std::ssize(active) < MaxLoadingCount && !pending.empty()) {
        // The request joins the active ones before loading starts, so LoadComplete can remove it
        // even if the sprite arrives at once.
        const auto request = active.emplace_back(std::make_shared<Request>(Request{pending.front()}));
        pending.pop_front();
        Services::Asset()
            ->Load<Sprite>(request->consumer->LoadingAsset())
            ->WithValue({this, [this, request](const Ref<Sprite> &sprite) { LoadComplete(sprite.Get(), request); }});
    }
    UpdateWhileBusy();
}

void SpriteLoader::LoadComplete(Sprite *sprite, const std::shared_ptr<Request> &request) {
    std::erase(active, request);
    // The loader's state is settled before the consumer is called, since the consumer may call
    // Load again.
    UpdateWhileBusy();
    if (request->consumer)
        request->consumer->SpriteLoadComplete(sprite);
}

void SpriteLoader::UpdateWhileBusy() {
    const bool isBusy = !active.empty() || !pending.empty();
    // Stores the new state and compares the old one, so the receiver is added or removed only on a
    // change.
    if (std::exchange(isUpdated, isBusy) == isBusy)
        return;
    if (isBusy)
        Services::Async()->AddUpdateReceiver(*this);
    else
        Services::Async()->RemoveUpdateReceiver(*this);
}

void ImageSpriteBindingComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    image->SetSprite(defaultSprite.Get());
}

void ImageSpriteBindingComponent::Bind() {
    if (loading == Sprite)
        return;
    // Set before Load, because SpriteLoadComplete ignores a sprite while this is empty. Unbind
    // relies on the same rule to discard late results.
    loading = Sprite;
    image->SetSprite(defaultSprite.Get());
    image->SetColor(Color::White.WithAlpha(0.5f));
    if (!SpriteLoader)
        SpriteLoader = std::make_shared<Norvex::SpriteLoader>();
    SpriteLoader->Load(*this);
}

void ImageSpriteBindingComponent::Unbind() {
    image->SetSprite(defaultSprite.Get());
    loading.reset();
}

void ImageSpriteBindingComponent::SpriteLoadComplete(Hostside::Sprite *sprite) {
    if (!std::exchange(loading, std::nullopt))
        return;
    image->SetSprite(sprite ? sprite : defaultSprite.Get());
    image->SetColor(Color::White);
}

void ImageSpriteBindingComponent::Describe(TypeDescription<ImageSpriteBindingComponent> type) {
    using Self = ImageSpriteBindingComponent;
    type.Base<AbstractBindableComponent>().Fields<&Self::Sprite, &Self::image, &Self::defaultSprite>();
}
DESCRIBED_TYPE(ImageSpriteBindingComponent, "Norvex.ImageSpriteBindingComponent")

}
