/*
 * Fetches the sprites, fonts and videos of a popup and hands them to the callbacks that asked for
 * them. The Add methods gather one task per URL and kind, and Load works through the sprites, then
 * the fonts, then the videos. Each success passes through Deliver, which counts it and raises
 * OnLoaded once the count equals the number of tasks. A failure is reported but not counted, which
 * is what keeps OnLoaded from following an error.
 */
#include "GameServices/crm/v3/popup/AssetLoadHandler.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Uri.h"
#include "GameServices/APIError.h"
#include "GameServices/dlc/DownloadFolder.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Web/WebRequest.h"

namespace gs::crm::v3::popup {

using dlc::DownloadFolder;

// The video players survive scene loads, so without Unload here they could outlive the handler.
AssetLoadHandler::~AssetLoadHandler() {
    EndLife();
    Unload();
}

// --- Registering ---

template <typename Callback>
void AssetLoadHandler::Register(std::vector<Task<Callback>> &tasks, const std::string &address, Callback callback) {
    // Adding "a", "b" and "a" again gives two tasks, the first with two callbacks. PrepareVideo
    // relies on an address being unique within its list.
    auto task = std::ranges::find(tasks, address, &Task<Callback>::address);
    if (task == tasks.end())
        task = tasks.insert(tasks.end(), {address, {}});
    task->callbacks.push_back(std::move(callback));
}

void AssetLoadHandler::AddSprite(const std::string &spriteUrl, SpriteCallback callback) {
    Register(_spritesLoadingTasks, spriteUrl, std::move(callback));
}
void AssetLoadHandler::AddFont(const std::string &fontUrl, FontCallback callback) {
    Register(_fontsLoadingTasks, fontUrl, std::move(callback));
}
void AssetLoadHandler::AddVideo(const std::string &videoUrl, VideoCallback callback) {
    Register(_videoLoadingTasks, videoUrl, std::move(callback));
}

// --- Loading ---

template <typename Callback, typename T>
void AssetLoadHandler::Deliver(const Task<Callback> &task, T &object) {
    // The callbacks come before the count, so that every element has its object by the time
    // OnLoaded is raised. If a callback throws, the task stays uncounted.
    for (const Callback &callback : task.callbacks)
        callback(object);
    ++_totalLoadingTasks;
    CheckCompletion();
}

void AssetLoadHandler::CheckCompletion() {
    // Two sprites, a font and a video need a count of 4. If one sprite fails, the count stops at 3
    // and OnLoaded isn't raised.
    if (_totalLoadingTasks == _spritesLoadingTasks.size() + _fontsLoadingTasks.size() + _videoLoadingTasks.size())
        RaiseLoaded();
}

// Keeps an exception from ending the Load routine, so that the remaining assets still get their
// turn.
template <typename F>
void AssetLoadHandler::Attempt(F &&load) {
    try {
        load();
    } catch (...) {
        RaiseLoadError(std::current_exception());
    }
}

Routine AssetLoadHandler::Load() {
    const std::shared_ptr<AssetLoadHandler> self = shared_from_this();
    // Without tasks, Deliver never runs, so completion has to be checked here: 0 equals 0, and
    // OnLoaded is raised at once.
    if (_spritesLoadingTasks.empty() && _fontsLoadingTasks.empty() && _videoLoadingTasks.empty())
        CheckCompletion();
    for (size_t i = 0; i < _spritesLoadingTasks.size(); ++i) {
        const auto body = std::make_shared<Bytes>();
        const auto error = std::make_shared<std::string>();
        const Routine download = Download(_spritesLoadingTasks[i].address, body, error);
        co_await download;
        Attempt([&] { TakeSprite(_spritesLoadingTasks[i], *body, *error); });
    }
    for (size_t i = 0; i < _fontsLoadingTasks.size(); ++i) {
        Attempt([&] { LoadFont(_fontsLoadingTasks[i]); });
        // Spreads the fonts over several frames instead of loading them all in one.
        co_await NextFrame();
    }
    for (size_t i = 0; i < _videoLoadingTasks.size(); ++i)
        Attempt([&] { PrepareVideo(_videoLoadingTasks[i]); });
}

// Takes its parameters by value, because a reference might no longer be valid when the routine
// resumes. The outcome is left in body and error, and TakeSprite treats an empty error as success.
Routine AssetLoadHandler::Download(std::string address, std::shared_ptr<Bytes> body,
                                   std::shared_ptr<std::string> error) {
    if (DownloadFolder::IsFileAddress(address)) {
        // The file is read in one go, so waiting first puts successive files into different
        // frames.
        co_await NextFrame();
        try {
            *body = DownloadFolder::Read(address);
        } catch (const FileError &missing) {
            *error = missing.Message();
        }
        co_return;
    }
    const auto request = std::make_shared<WebRequest>("GET", address);
    request->Send();
    co_await request;
    *body = request->Body();
    *error = request->Error();
}

void AssetLoadHandler::TakeSprite(const Task<SpriteCallback> &task, const Bytes &body, const std::string &error) {
    if (!error.empty())
        throw APIError("Error downloading texture " + task.address + " - " + error);
    LoadedSprite loaded;
    loaded.texture = Texture2D::Decode(body, task.address);
    const Vector2 size = Vector2(loaded.texture->Size());
    loaded.sprite = Sprite::Create(loaded.texture.get(), Rect(Vector2::Zero, size), {0.5f, 0.5f}, 100);
    // Moving the entry passes on ownership but leaves the sprite itself in place, so this
    // reference stays valid. The entry is stored before Deliver, so the handler owns the sprite
    // even if a callback throws.
    Sprite &sprite = *loaded.sprite;
    loadedSprites.push_back(std::move(loaded));
    Deliver(task, sprite);
}

// Fonts are never unloaded: they belong to the game, whose labels use them, too.
void AssetLoadHandler::LoadFont(const Task<FontCallback> &task) {
    // A font that doesn't exist and one that loads as null both end in the error below, which
    // names the address.
    const bool exists = ContentLoader::Current().HasAsset(task.address);
    const Ref<Font> font = exists ? ContentLoader::Current().Load<Font>(task.address) : nullptr;
    if (!font)
        throw APIError("Couldn't find {0} font file!", task.address);
    Deliver(task, *font);
}

void AssetLoadHandler::PrepareVideo(const Task<VideoCallback> &task) {
    const std::optional<Uri> place = Uri::TryParse(task.address);
    const bool isFile = place && place->IsFile();
    // A file address is looked up in the download folder and turned back into a URI for the
    // player. Other addresses are used as they are.
    const std::string address = isFile ? Uri::FromFile(DownloadFolder::Find(task.address)).AbsoluteUri() : task.address;
    SceneObject *object = SceneObject::New("videoPlayer");
    object->SurviveSceneLoads();
    auto *player = object->AddComponent<VideoPlayer>();
    player->SetAddress(address);
    player->SetMuted(true);
    // Captures the address rather than the task, which is looked up again when the video is ready.
    const auto onPrepared = [this, player = Ref(player), address = task.address] {
        // A video is prepared again each time it is shown, but delivered only once.
        if (std::erase(preparingVideos, player) == 0)
            return;
        loadedVideos.push_back(player);
        const auto waiting = std::ranges::find(_videoLoadingTasks, address, &Task<VideoCallback>::address);
        Deliver(*waiting, *player);
    };
    // Leaves the player's entry in preparingVideos, where its Ref no longer leads to an object.
    // Unload allows for that.
    const auto onFailed = [this, object = Ref(object)](const std::string &) {
        Destroy(object);
        RaiseLoadError(nullptr);
    };
    player->OnPrepared.Add({this, onPrepared});
    player->OnFailed.Add({this, onFailed});
    // Must come before Prepare, since onPrepared ignores a player that isn't in this list.
    preparingVideos.emplace_back(player);
    player->Prepare();
}

// Destroys the sprites and players that were handed out, so elements must not use them afterwards.
// Videos still being prepared go, too. The lists end up empty, so a second call does nothing.
void AssetLoadHandler::Unload() {
    loadedSprites.clear();
    for (std::vector<Ref<VideoPlayer>> *videos : {&preparingVideos, &loadedVideos}) {
        for (const Ref<VideoPlayer> &player : *videos) {
            if (player)
                Destroy(player->Host());
        }
        videos->clear();
    }
}

}
