#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Object.h"
#include "Hostside/Drawing/Texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Hostside {

// The name of a shader's property, such as "_Color". Keep one as a constant where it is used often.
class PropertyName {
public:
    PropertyName(std::string_view name);
    PropertyName(const char *name) : PropertyName(std::string_view(name)) {}
    PropertyName(const std::string &name) : PropertyName(std::string_view(name)) {}

    const std::string &Text() const;

    bool operator==(const PropertyName &) const = default;

private:
    int number;
};

// Values by name: those of a material, or what one renderer sets differently.
class MaterialProperties {
public:
    using Value = std::variant<float, Vector4, Ref<Texture>>;
    struct Entry {
        PropertyName name;
        Value value;

        bool operator==(const Entry &) const = default;
    };

    const Value *Find(PropertyName name) const;
    void Set(PropertyName name, Value value);
    void Clear() { entries.clear(); }

    float GetFloat(PropertyName name, float otherwise = 0) const;
    Vector4 GetVector(PropertyName name, const Vector4 &otherwise = {}) const;
    Color GetColor(PropertyName name, const Color &otherwise = Color::White) const;
    Texture *GetTexture(PropertyName name) const;
    void SetColor(PropertyName name, const Color &color) { Set(name, Vector4(color.r, color.g, color.b, color.a)); }

    bool IsEmpty() const { return entries.empty(); }
    const std::vector<Entry> &Entries() const { return entries; }

    // In files: { "_Fill": 0.5, "_Color": "#FFD040", "_Window": [0, 0, 1, 1], "_Mask": "pictures/ring" }.
    static MaterialProperties FromValue(const Foundation::Value &value);
    Foundation::Value ToValue() const;
    bool operator==(const MaterialProperties &) const = default;

private:
    std::vector<Entry> entries;
};

// How pixels get their colour. The default shader multiplies picture, vertex colour and "_Color"; all that is drawn
// with it can share a draw call. Other shaders are files of GLSL below content/, named "effects/Flash.glsl" and the
// like:
//
//     uniform float _FlashAmount = 0;
//
//     vec4 Paint() {
//         vec4 color = Texel(uv) * tint;
//         return vec4(mix(color.rgb, vec3(color.a), _FlashAmount), color.a);
//     }
//
// Colours are multiplied with their alpha. Uniforms of type float, vec4 and sampler2D whose names begin with "_" are
// the properties; what else a shader can use stands at the top of Shader.cpp.
class Shader {
public:
    // Null, after a report, if there is no such file.
    static std::shared_ptr<const Shader> Named(const std::string &name);
    static const std::shared_ptr<const Shader> &Usual();
    Shader(std::string name, const std::string &code);

    const std::string &Name() const { return name; }
    // No other shader has the same number, now or later.
    int Number() const { return number; }
    const std::string &Code() const { return code; }
    // Has each property that the code declares, with 0 or null if the code gives it no value.
    const MaterialProperties &Defaults() const { return defaults; }

private:
    const std::string name;
    const int number;
    const std::string code;
    const MaterialProperties defaults;
};

}

using namespace Hostside;
