#include "Game/UI/BackButton.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool BackButtonValidatorService::IsValid() {
    return std::ranges::all_of(config.validatorList,
                               [](const Ref<AssetValidator> &validator) { return !validator || validator->IsValid(); });
}

void BackButtonValidatorServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IBackButtonValidatorService>(std::make_shared<Config>(config));
}

bool AndroidBackButtonTB1::CanHandle() {
    const ServiceRef<IBackButtonValidatorService> validators;
    return !validators || validators->IsValid();
}

void AndroidBackButtonListenerTB1::OnCreated() {
    for (PlaySoundClip *clip : GetComponentsInChildren<PlaySoundClip>()) {
        const auto isInName = [clip](const std::string &word) { return clip->Name().find(word) != std::string::npos; };
        if (!playSoundClip && std::ranges::any_of(Buttons, isInName))
            playSoundClip = clip;
    }
}

void AndroidBackButtonListenerTB1::OnDestroyed() {
    Disable();
    CoreBehaviour::OnDestroyed();
}

void AndroidBackButtonListenerTB1::Enable() {
    if (!std::exchange(isListening, true))
        InputNotificationEvent::Send(Type::Of<AndroidBackButtonTB1>(), *this,
                                     InputNotificationEvent::ListenerOperation::Add);
}

void AndroidBackButtonListenerTB1::Disable() {
    if (std::exchange(isListening, false))
        InputNotificationEvent::Send(Type::Of<AndroidBackButtonTB1>(), *this,
                                     InputNotificationEvent::ListenerOperation::Remove);
}

void AndroidBackButtonListenerTB1::Notify() {
    if (!isListening || OnHandle.IsEmpty())
        return;
    OnHandle.Raise();
    if (playSoundClip)
        playSoundClip->Play();
}

// Descriptions

void BackButtonValidatorServiceInstaller::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::validatorList>();
}
void BackButtonValidatorServiceInstaller::Describe(TypeDescription<BackButtonValidatorServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IBackButtonValidatorService, BackButtonValidatorService>>()
        .Fields<&BackButtonValidatorServiceInstaller::config>();
}
void BackButtonValidatorService::Describe(TypeDescription<BackButtonValidatorService> type) {
    type.Interface<IBackButtonValidatorService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void AndroidBackButtonTB1::Describe(TypeDescription<AndroidBackButtonTB1> type) { type.Base<AndroidBackButton>(); }
void AndroidBackButtonListenerTB1::Describe(TypeDescription<AndroidBackButtonListenerTB1> type) {
    type.Base<CoreBehaviour>().Fields<&AndroidBackButtonListenerTB1::Buttons>();
}
DESCRIBED_TYPE(BackButtonValidatorServiceInstaller, "Tarrowby.BackButtonValidatorServiceInstaller")
DESCRIBED_TYPE(BackButtonValidatorService, "Tarrowby.BackButtonValidatorService")
DESCRIBED_TYPE(AndroidBackButtonTB1, "Tarrowby.AndroidBackButtonTB1")
DESCRIBED_TYPE(AndroidBackButtonListenerTB1, "Tarrowby.AndroidBackButtonListenerTB1")

}
