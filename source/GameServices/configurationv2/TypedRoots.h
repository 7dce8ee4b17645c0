#pragma once

#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/msgpack/templates/Template.h"

// Functions that read or override a root, a named document of the live configuration, as any C++ type.
namespace gs::configurationv2 {

template <typename T>
T ConfigurationV2::GetConfig(std::string_view root, const msgpack::Template<> *tmpl) {
    return GetConfig<T>(root, msgpack::EmptyValue<T>(), tmpl);
}

template <typename T>
T ConfigurationV2::GetConfig(std::string_view root, T instance, const msgpack::Template<> *tmpl) {
    if (ReadRoot(root, msgpack::Slot::Of(instance), tmpl))
        return instance;
    return msgpack::EmptyValue<T>();
}

template <typename T>
void ConfigurationV2::SetConfig(std::string_view root, const T &data, const msgpack::Template<> *tmpl) {
    OverrideRoot(root, msgpack::Slot::Of(data), tmpl);
}

}
