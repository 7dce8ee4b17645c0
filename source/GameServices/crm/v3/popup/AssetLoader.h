#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/VideoPlayer.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Text/Font.h"

namespace gs::crm::v3::popup {

// Fetches what the elements of a popup need, and owns it until Unload. Elements register by an address and get the
// object; what several need is fetched once, and shared.
class AssetLoader {
public:
    using SpriteCallback = Delegate<void(Sprite &sprite)>;
    using FontCallback = Delegate<void(Font &font)>;
    using VideoCallback = Delegate<void(VideoPlayer &player)>;

    virtual ~AssetLoader() = default;

    // Everything is there. After any error this never comes.
    Signal<AssetLoader> OnLoaded;
    // For each asset that fails; the others go on. Of a video the error is none.
    Signal<AssetLoader, const std::exception_ptr &> OnLoadError;

    // Before Load.
    virtual void AddSprite(const std::string &spriteUrl, SpriteCallback callback) = 0;
    // The font is one of the game's own.
    virtual void AddFont(const std::string &fontUrl, FontCallback callback) = 0;
    virtual void AddVideo(const std::string &videoUrl, VideoCallback callback) = 0;
    // Videos go on after its end.
    virtual Routine Load() = 0;
    virtual void Unload() = 0;

protected:
    void RaiseLoaded() { OnLoaded.Raise(); }
    void RaiseLoadError(const std::exception_ptr &error) { OnLoadError.Raise(error); }
};

}
