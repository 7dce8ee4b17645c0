#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/Utilities/Future.h"
#include "Hostside/Canvas/Toggle.h"

// Components with which designers add sounds and music to objects.
namespace Norvex {

// Plays its music, but not before the app is initialised.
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

// Plays a sound, which is loaded when it is first played. On a button:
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
    // Plays the sound when the button on the same object is clicked.
    bool playOnClick = false;
    std::shared_ptr<Future<Ref<SoundDefinition>>> loaded;
};

// Lets events of animation clips play sounds.
class PlaySoundAnimationEvent final : public Component {
public:
    void PlayDefinition(Ref<SoundDefinition> definition);
    static void Describe(TypeDescription<PlaySoundAnimationEvent> type);
};

// Plays a sound whenever eventBinding reports an animation parameter: the one that soundList has for this parameter.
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

// When destroyed, stops the sounds of its category, or all sounds if it has none.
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
    // May be null.
    Ref<Toggle> vibrationToggle;
};

}
