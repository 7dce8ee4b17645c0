#pragma once

#include "Foundation/Bytes.h"
#include "GameServices/crm/v3/popup/AssetLoader.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::crm::v3::popup {

// Loads the assets of a popup. Must be owned by a std::shared_ptr, so that Load can keep it alive when a callback
// releases it.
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
    // The callbacks that wait for one URL.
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
    // Passes the object to the callbacks, and counts the task as done.
    template <typename Callback, typename T>
    void Deliver(const Task<Callback> &task, T &object);
    void CheckCompletion();
    // Reports any exception as an asset's error.
    template <typename F>
    void Attempt(F &&load);

    Routine Download(std::string address, std::shared_ptr<Bytes> body, std::shared_ptr<std::string> error);
    void TakeSprite(const Task<SpriteCallback> &task, const Bytes &body, const std::string &error);
    void LoadFont(const Task<FontCallback> &task);
    void PrepareVideo(const Task<VideoCallback> &task);

    // The tasks are in the order in which their URLs were added.
    std::vector<Task<SpriteCallback>> _spritesLoadingTasks;
    std::vector<Task<FontCallback>> _fontsLoadingTasks;
    std::vector<Task<VideoCallback>> _videoLoadingTasks;
    // Counts only the tasks that are done, despite its name.
    size_t _totalLoadingTasks = 0;

    std::vector<LoadedSprite> loadedSprites;
    std::vector<Ref<VideoPlayer>> preparingVideos;
    std::vector<Ref<VideoPlayer>> loadedVideos;
};

}
