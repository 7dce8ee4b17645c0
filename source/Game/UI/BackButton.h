#pragma once

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Sound/SoundComponents.h"
#include "Engine/UI/Input/AndroidBackButton.h"
#include "Engine/Utilities/Validators.h"

// The device's back button, as the game uses it: it closes the topmost popup or screen.
namespace Tarrowby {

// Tells whether the back button may do anything now. A feature that has to block it adds a validator to its
// lists/backButtonValidators.
class IBackButtonValidatorService {
public:
    virtual ~IBackButtonValidatorService() = default;
    virtual bool IsValid() = 0;
};

class BackButtonValidatorService;

class BackButtonValidatorServiceInstaller final
    : public Norvex::AbstractServiceInstaller<IBackButtonValidatorService, BackButtonValidatorService> {
public:
    struct Config {
        static void Describe(TypeDescription<Config> type);

        std::vector<Ref<Norvex::AssetValidator>> validatorList;
    };

    static void Describe(TypeDescription<BackButtonValidatorServiceInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    Config config;
};

class BackButtonValidatorService final : public IBackButtonValidatorService {
public:
    using Config = BackButtonValidatorServiceInstaller::Config;

    explicit BackButtonValidatorService(const Config &config) : config(config) {}
    // Valid while all validators are.
    bool IsValid() override;

    static void Describe(TypeDescription<BackButtonValidatorService> type);

private:
    const Config config;
};

class AndroidBackButtonTB1 final : public Norvex::AndroidBackButton {
public:
    bool CanHandle() override;

    static void Describe(TypeDescription<AndroidBackButtonTB1> type);
};

// Marks a button that the back button taps: a popup's round cross, an arrow back to the main map, or the only answer to
// a card on a screen.
class CloseCross final : public RectComponent, public Norvex::IButtonIdOverrider {
public:
    // Taps the first cross that a finger could tap. False if all are covered or can't be used.
    static bool TapFreeOne(const std::vector<CloseCross *> &crosses);

    // Returns an id for analytics while the device's back button taps the cross; nullopt for a finger's tap.
    std::optional<std::string> IdOverride() const override;

    static void Describe(TypeDescription<CloseCross> type);

private:
    bool IsFree() const;

    bool isTappedByKey = false;
};

// Tells its subscribers of the back button while it is enabled. Also plays the sound of the button that closes the
// screen.
class AndroidBackButtonListenerTB1 final : public Norvex::CoreBehaviour, public Norvex::IInputListener {
public:
    Signal<AndroidBackButtonListenerTB1> OnHandle;

    // Start and stop listening to the back button. A second call in a row changes nothing.
    void Enable();
    void Disable();
    bool Enabled() const { return isListening; }
    void Notify() override;

    static void Describe(TypeDescription<AndroidBackButtonListenerTB1> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // The name of the button that closes the screen contains one of these.
    std::vector<std::string> Buttons{"ButtonX", "Exit", "Close"};
    Ref<Norvex::PlaySoundClip> playSoundClip;
    bool isListening = false;
};

}
