#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/VideoPlayer.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Text/Font.h"

namespace gs::crm::v3::popup {

// Loads what the elements of a popup need, and owns it until Unload. Elements add a callback for a URL and get the
// loaded object. What several elements need is loaded once, and shared.
class AssetLoader {
public:
    using SpriteCallback = Delegate<void(Sprite &sprite)>;
    using FontCallback = Delegate<void(Font &font)>;
    using VideoCallback = Delegate<void(VideoPlayer &player)>;

    virtual ~AssetLoader() = default;

    // Raised when all assets are loaded, but never after an error.
    Signal<AssetLoader> OnLoaded;
    // Raised for each asset that fails; the others go on loading. The error is null for a video.
    Signal<AssetLoader, const std::exception_ptr &> OnLoadError;

    // AddSprite, AddFont and AddVideo must be called before Load.
    virtual void AddSprite(const std::string &spriteUrl, SpriteCallback callback) = 0;
    // `fontUrl` names a font in the game's own content.
    virtual void AddFont(const std::string &fontUrl, FontCallback callback) = 0;
    virtual void AddVideo(const std::string &videoUrl, VideoCallback callback) = 0;
    // Videos go on loading after the routine's end.
    virtual Routine Load() = 0;
    virtual void Unload() = 0;

protected:
    void RaiseLoaded() { OnLoaded.Raise(); }
    void RaiseLoadError(const std::exception_ptr &error) { OnLoadError.Raise(error); }
};

}
