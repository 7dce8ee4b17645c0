#pragma once

#include "Foundation/Bytes.h"
#include "GameServices/crm/v3/popup/AssetLoader.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::crm::v3::popup {

// It is shared: whoever hears of a loaded asset may let go of it meanwhile.
class AssetLoadHandler final : public AssetLoader,
                               public Target,
                               public std::enable_shared_from_this<AssetLoadHandler> {
public:
    ~AssetLoadHandler() override;

    void AddSprite(const std::string &spriteUrl, SpriteCallback callback) override;
    void AddFont(const std::string &fontUrl, FontCallback callback) override;
    void AddVideo(const std::string &videoUrl, VideoCallback callback) override;
    Routine Load() override;
    void Unload() override;

private:
    // All that wait for one address.
    template <typename Callback>
    struct Task {
        std::string address;
        std::vector<Callback> callbacks;
    };
    struct LoadedSprite {
        Owned<Texture2D> texture;
        Owned<Sprite> sprite;
    };

    template <typename Callback>
    static void Register(std::vector<Task<Callback>> &tasks, const std::string &address, Callback callback);
    // Hands it to all that wait for it, and counts it.
    template <typename Callback, typename T>
    void Deliver(const Task<Callback> &task, T &object);
    void CheckCompletion();
    // What it throws is an asset's error.
    template <typename F>
    void Attempt(F &&load);

    Routine Download(std::string address, std::shared_ptr<Bytes> body, std::shared_ptr<std::string> error);
    void TakeSprite(const Task<SpriteCallback> &task, const Bytes &body, const std::string &error);
    void LoadFont(const Task<FontCallback> &task);
    void PrepareVideo(const Task<VideoCallback> &task);

    // In the order in which their addresses came.
    std::vector<Task<SpriteCallback>> _spritesLoadingTasks;
    std::vector<Task<FontCallback>> _fontsLoadingTasks;
    std::vector<Task<VideoCallback>> _videoLoadingTasks;
    // Of those, so many are done.
    size_t _totalLoadingTasks = 0;

    std::vector<LoadedSprite> loadedSprites;
    std::vector<Ref<VideoPlayer>> preparingVideos;
    std::vector<Ref<VideoPlayer>> loadedVideos;
};

}
