#include "GameServices/configuration/Configuration.h"

#include "GameServices/log/Logger.h"

namespace gs::configuration {

void Configuration::RaiseChange(const ChangeArgs &args) const {
    OnChange.Raise(
        [this](const std::exception_ptr &error) {
            LoggerFactory::GetLogger(Type::OfObject(*this)).Error("NotifyUpdate(): Handler threw exception", error);
        },
        args);
}

void Configuration::RaiseLabelsChange() const {
    OnLabelsChange.Raise([this](const std::exception_ptr &error) {
        LoggerFactory::GetLogger(Type::OfObject(*this)).Error("NotifyLabelsUpdate(): Handler threw exception", error);
    });
}

}
