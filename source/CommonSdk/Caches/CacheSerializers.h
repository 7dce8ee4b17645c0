/*
 * Turns values into bytes and back: strings as their own text, URIs by their absolute form and
 * other types as JSON. Each serializer names itself as the template argument of its base, so that
 * Instance() knows which class to create.
 */
#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Uri.h"

namespace Kelvane::CommonSdk {

// A serializer without state: all callers share one object.
template <typename Serializer, typename T>
class SharedSerializer : public ICacheSerializer<T> {
public:
    static const std::shared_ptr<const ICacheSerializer<T>> &Instance() {
        // Created on the first call, once for each pair of serializer and type, and thread-safe as
        // a local static.
        static const std::shared_ptr<const ICacheSerializer<T>> instance = std::make_shared<Serializer>();
        return instance;
    }
};

class StringSerializer : public SharedSerializer<StringSerializer, std::string> {
public:
    Bytes Serialize(const std::string &value) const override { return ByteView(value).Copy(); }
    std::string Deserialize(ByteView bytes) const override { return std::string(bytes.Text()); }
};

class UriSerializer : public SharedSerializer<UriSerializer, Uri> {
public:
    Bytes Serialize(const Uri &value) const override { return ByteView(value.AbsoluteUri()).Copy(); }
    Uri Deserialize(ByteView bytes) const override { return Uri(bytes.Text()); }
};

template <typename T>
class JsonSerializer : public SharedSerializer<JsonSerializer<T>, T> {
public:
    // The copy is needed because the view points into a temporary string that ends with this
    // statement.
    Bytes Serialize(const T &value) const override { return ByteView(ToJson(value)).Copy(); }
    T Deserialize(ByteView bytes) const override { return FromJson<T>(bytes.Text()); }
};

}
