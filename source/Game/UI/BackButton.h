#pragma once

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Sound/SoundComponents.h"
#include "Engine/UI/Input/AndroidBackButton.h"
#include "Engine/Utilities/Validators.h"

// The key for going back, as the game has it. It closes what lies on top.
namespace Tarrowby {

// Whether the key may do anything now. A feature that has to keep it still adds a validator to its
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
    // While all of them are.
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

// Beside the button of a round cross, which closes what it stands on, of an arrow that leads back to the main map, or
// of the only answer to a card on a screen. The key for going back does the same: it taps the one that a finger could
// tap.
class CloseCross final : public RectComponent, public Norvex::IButtonIdOverrider {
public:
    // At most one of them. False where all are covered or can't be used.
    static bool TapFreeOne(const std::vector<CloseCross *> &crosses);

    // The key's taps are reported as such.
    std::optional<std::string> IdOverride() const override;

    static void Describe(TypeDescription<CloseCross> type);

private:
    bool IsFree() const;

    bool isTappedByKey = false;
};

// For code that decides itself when it wants the key. The key sounds like the button that closes the screen.
class AndroidBackButtonListenerTB1 final : public Norvex::CoreBehaviour, public Norvex::IInputListener {
public:
    Signal<AndroidBackButtonListenerTB1> OnHandle;

    // Both only once, however often they are called.
    void Enable();
    void Disable();
    bool Enabled() const { return isListening; }
    void Notify() override;

    static void Describe(TypeDescription<AndroidBackButtonListenerTB1> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // The name of that button has one of these in it.
    std::vector<std::string> Buttons{"ButtonX", "Exit", "Close"};
    Ref<Norvex::PlaySoundClip> playSoundClip;
    bool isListening = false;
};

}
