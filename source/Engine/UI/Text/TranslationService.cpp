#include "Engine/UI/Text/TranslationService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"

namespace Norvex {

std::string TranslationService::Translate(std::string_view key) {
    if (Trim(key).empty()) {
        Warn("TranslationService can not localize an empty key.");
        return {};
    }
    if (const Value *text = texts->TranslationData().Find(key))
        return Convert<std::string>(*text);
    Warn(Format("Translation key {0} is missing", key));
    OnKeyMissing().Raise(key);
    return std::string(key);
}

std::string TranslationService::TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) {
    const std::string text = Translate(key);
    try {
        return FormatList(text, arguments);
    } catch (const FormatError &) {
        Warn(Format("translation key {0} is not able to be formatted with provided arguments", key));
        return text;
    }
}

Signal<TranslationService, std::string_view> &TranslationService::OnKeyMissing() {
    static constinit ProcessWide<Signal<TranslationService, std::string_view>> signal;
    return signal.Get();
}

void TranslationService::Warn(const std::string &text) {
    if (ILogProvider *log = Services::GetLogger<TranslationService>().Warn())
        log->Log(text);
}

void TranslationServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ITranslationService>(std::make_shared<TranslationService::Config>(config));
}

void TranslationService::Config::Describe(TypeDescription<Config> type) { type.Field<&Config::texts>("texts"); }
void TranslationService::Describe(TypeDescription<TranslationService> type) {
    type.Interface<ITranslationService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void TranslationServiceInstaller::Describe(TypeDescription<TranslationServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<ITranslationService, TranslationService>>()
        .Field<&TranslationServiceInstaller::config>("config");
}
DESCRIBED_TYPE(TranslationService, "Norvex.TranslationService")
DESCRIBED_TYPE(TranslationServiceInstaller, "Norvex.TranslationServiceInstaller")

}
