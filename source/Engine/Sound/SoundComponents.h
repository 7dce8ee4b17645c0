#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/Utilities/Future.h"
#include "Hostside/Canvas/Toggle.h"

// What designers put on objects to have them heard.
namespace Norvex {

// Asks for its music. As everything that starts with the app, it waits until that is initialised.
class MusicPlayer final : public CoreBehaviour {
public:
    void Play();
    static void Describe(TypeDescription<MusicPlayer> type);

protected:
    void OnStart() override;

private:
    Ref<MusicDefinition> definition;
    bool playOnAwake = false;
};

// Plays a sound that is loaded when it is first heard. On a button:
//
//     "Button": {},
//     "PlaySoundClip": { "definition": "sounds/interface/Button", "playOnClick": true }
class PlaySoundClip final : public Component {
public:
    void Play();
    static void Describe(TypeDescription<PlaySoundClip> type);

protected:
    void OnStart() override;

private:
    WeakReference definition;
    bool playOnAwake = false;
    // Of the button beside it.
    bool playOnClick = false;
    std::shared_ptr<Future<Ref<SoundDefinition>>> loaded;
};

// For the events of animation clips.
class PlaySoundAnimationEvent final : public Component {
public:
    void PlayDefinition(Ref<SoundDefinition> definition);
    static void Describe(TypeDescription<PlaySoundAnimationEvent> type);
};

// Plays a sound with each animation parameter that is raised in a binding.
class SoundListener final : public Component {
public:
    struct SoundMapping {
        Ref<AnimatorViewParameter> animationParameter;
        Ref<SoundDefinition> soundEffect;
        static void Describe(TypeDescription<SoundMapping> type);
    };

    void SetParameter(const AnimatorViewParameter *parameter);
    static void Describe(TypeDescription<SoundListener> type);

protected:
    void OnCreated() override;

private:
    Ref<AnimatorViewParameterEventBinding> eventBinding;
    std::vector<SoundMapping> soundList;
};

// Its end is that of the category's sounds, or of all.
class StopSoundsComponent final : public Component {
public:
    static void Describe(TypeDescription<StopSoundsComponent> type);

protected:
    void OnDestroyed() override;

private:
    Ref<SoundCategory> soundCategory;
};

// The player's switches for sounds, music and vibration.
class SoundSettingsWidget final : public SettingsWidget {
public:
    static void Describe(TypeDescription<SoundSettingsWidget> type);

protected:
    void OnStart() override;

private:
    void OnToggled(bool);
    void ShowSettings(Observable &);

    Ref<Toggle> sfxToggle;
    Ref<Toggle> musicToggle;
    // May be missing.
    Ref<Toggle> vibrationToggle;
};

}
