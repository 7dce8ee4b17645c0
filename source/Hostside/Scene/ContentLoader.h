#pragma once

#include "Hostside/Scene/AssetRequest.h"

#include <filesystem>
#include <memory>
#include <string>

namespace Hostside {

// Loads the assets of the running program. Also finds objects that are no data assets: the objects and components of
// templates, and the kinds of objects that a ContentKind adds.
class ContentLoader final : public AssetLoader {
public:
    static ContentLoader &Current();
    // Starts again with another folder. The default is ContentFolder().
    static void SetFolder(const std::filesystem::path &folder);

    using AssetLoader::AssetLoader;

    // Loads an asset over the next frames, with all it refers to. Code that needs the asset sooner may still load it at
    // once.
    //
    //     const auto picture = ContentLoader::Current().LoadAsync<Sprite>("pictures/map", LoadPriority::High);
    //     co_await picture;
    //     image->SetSprite(picture->Asset().Get());
    template <typename T = DataAsset>
    std::shared_ptr<AssetRequest<T>> LoadAsync(std::string_view identifier,
                                               LoadPriority priority = LoadPriority::Normal) {
        const auto request = std::make_shared<AssetRequest<T>>(identifier, priority);
        Enqueue(request);
        return request;
    }
    void Enqueue(std::shared_ptr<AssetLoad> load);

protected:
    Object *FindReference(const std::string &identifier, const Type &wanted) override;
    void Report(const std::string &problem) override;

private:
    std::unique_ptr<AssetQueue> queue;
};

// Adds a kind of objects to what content can name:
//
//     static const ContentKind sprites(typeid(Sprite), &Sprite::Load);
class ContentKind {
public:
    // Returns null if there is no such object. That is no error yet, as the search then goes on elsewhere.
    using Find = Object *(*)(const std::string &identifier);

    ContentKind(const std::type_info &base, Find find) : base(base), find(find), next(std::exchange(newest, this)) {}

    // Searches the kinds that were added for the wanted class or for a base of it. Returns null if none has the object.
    static Object *FindObject(const std::string &identifier, const Type &wanted);

private:
    static inline constinit const ContentKind *newest = nullptr;

    const std::type_info &base;
    const Find find;
    const ContentKind *const next;
};

}

using namespace Hostside;
