/*
 * Reads single values from a model's additional configuration, turning a missing tree or an
 * unreadable value into the caller's default.
 */
#include "Engine/LiveEvents/IHasConfigData.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Norvex {

// The try block spans the whole function, so an Error thrown by ConfigTree also ends in the
// default.
template <typename T>
T IHasConfigData::ConfigData(std::string_view key, const std::type_identity_t<T> &defaultValue) const try {
    const Dictionary tree = ConfigTree();
    // A model without a tree is a normal case, so nothing is logged.
    return tree ? Kelvane::CommonSdk::Data::Opt<T>(tree, key, defaultValue) : defaultValue;
} catch (const Error &) {
    CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
    return defaultValue;
}

// The template's body is visible only in this file, so each usable T needs an instantiation here;
// any other compiles at the call but fails to link.
template bool IHasConfigData::ConfigData<bool>(std::string_view, const bool &) const;
template int32_t IHasConfigData::ConfigData<int32_t>(std::string_view, const int32_t &) const;
template int64_t IHasConfigData::ConfigData<int64_t>(std::string_view, const int64_t &) const;
template float IHasConfigData::ConfigData<float>(std::string_view, const float &) const;
template double IHasConfigData::ConfigData<double>(std::string_view, const double &) const;
template std::string IHasConfigData::ConfigData<std::string>(std::string_view, const std::string &) const;
template List IHasConfigData::ConfigData<List>(std::string_view, const List &) const;
template Dictionary IHasConfigData::ConfigData<Dictionary>(std::string_view, const Dictionary &) const;

}
