/*
 * Stores the properties of materials and assembles the code of shaders. Property names are turned
 * into numbers once, and MaterialProperties finds its values by them. A Shader puts the common
 * preamble before its own code and reads the defaults of its properties from the uniform
 * declarations there. Shader::Named loads each shader from the content on first request and shares
 * it afterwards.
 */
#include "Hostside/Drawing/Shader.h"

#include "Foundation/Conversion.h"
#include "Foundation/FieldKinds.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <unordered_map>

namespace Hostside {

// This code is put before that of every shader.
static constexpr std::string_view preamble = R"(#version 330 core
// `uv` is the position in the picture, for Texel. `detail` is the position in the drawn rectangle, from 0 to 1.
in vec2 uv;
in vec2 detail;
// The colour of the vertex, multiplied by the property "_Color".
in vec4 tint;

flat in float page;
flat in float opacity;
uniform sampler2DArray atlas;
uniform sampler2D picture;
uniform float cutoff;
out vec4 result;

// The picture's colour at a position.
vec4 Texel(vec2 place) { return page < 0 ? texture(picture, place) : texture(atlas, vec3(place, page)); }

vec4 Paint();

void main() {
    result = Paint();
    if (result.a < cutoff)
        discard;
    result.a *= opacity;
}
#line 1
)";

// Shows the picture in the colour of the vertex. Like every shader's code, it only has to define
// Paint, which main in the preamble calls.
static constexpr std::string_view usualCode = "vec4 Paint() { return Texel(uv) * tint; }\n";

// --- Properties ---

namespace {

// Numbers of the properties' names. They stay the same until the process ends, since static constants hold them.
struct KnownNames {
    std::unordered_map<std::string, int> numbers;
    // Indexed by the number of the name. The pointers lead to the keys of `numbers`, which stay in
    // place when an unordered_map grows.
    std::vector<const std::string *> texts;
};
// The names are created on first use, so that static PropertyName constants in other files can be
// constructed before main in any order.
KnownNames &Known() {
    static KnownNames known;
    return known;
}

}

// A new name gets the next free index of `texts`, beginning with 0; a known one keeps its number.
// The text must be added right after the number is given, or the two would no longer match.
PropertyName::PropertyName(std::string_view name) {
    KnownNames &known = Known();
    const auto [entry, isNew] = known.numbers.try_emplace(std::string(name), int(known.texts.size()));
    if (isNew)
        known.texts.push_back(&entry->first);
    number = entry->second;
}

const std::string &PropertyName::Text() const { return *Known().texts[size_t(number)]; }

// The result points into `entries`, so it must not be kept across a call of Set, which may add an
// entry.
const MaterialProperties::Value *MaterialProperties::Find(PropertyName name) const {
    const auto found = std::ranges::find(entries, name, &Entry::name);
    return found == entries.end() ? nullptr : &found->value;
}

void MaterialProperties::Set(PropertyName name, Value value) {
    const auto found = std::ranges::find(entries, name, &Entry::name);
    if (found == entries.end())
        entries.push_back({name, std::move(value)});
    else
        found->value = std::move(value);
}

// A value of another kind counts as missing, so a vector under this name also gives `otherwise`.
// The other getters do the same.
float MaterialProperties::GetFloat(PropertyName name, float otherwise) const {
    const Value *value = Find(name);
    const float *number = value ? std::get_if<float>(value) : nullptr;
    return number ? *number : otherwise;
}

Vector4 MaterialProperties::GetVector(PropertyName name, const Vector4 &otherwise) const {
    const Value *value = Find(name);
    const Vector4 *vector = value ? std::get_if<Vector4>(value) : nullptr;
    return vector ? *vector : otherwise;
}

// Colours have no kind of their own: they are stored as vectors, with red in x and alpha in w.
Color MaterialProperties::GetColor(PropertyName name, const Color &otherwise) const {
    const Vector4 vector = GetVector(name, {otherwise.r, otherwise.g, otherwise.b, otherwise.a});
    return {vector.x, vector.y, vector.z, vector.w};
}

// Null can mean that the property is missing, is of another kind, or has no texture set.
Texture *MaterialProperties::GetTexture(PropertyName name) const {
    const Value *value = Find(name);
    const Ref<Texture> *texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    return texture ? texture->Get() : nullptr;
}

// The form of the value decides its kind: text with "#" in front is a colour, other text the name
// of a texture, a list a vector, and anything else a number.
static MaterialProperties::Value ReadProperty(const Value &value) {
    if (value.IsText() && !value.AsText().starts_with('#'))
        return ContentLoader::Current().Load<Texture>(value.AsText());
    if (value.IsText()) {
        Color color;
        FieldType::Of<Color>().Set(&color, value);
        return Vector4(color.r, color.g, color.b, color.a);
    }
    if (!value.IsList())
        return Convert<float>(value);
    Vector4 vector;
    FieldType::Of<Vector4>().Set(&vector, value);
    return vector;
}

MaterialProperties MaterialProperties::FromValue(const Foundation::Value &value) {
    MaterialProperties properties;
    for (const auto &[name, property] : value.AsDictionary())
        properties.Set(name, ReadProperty(property));
    return properties;
}

// Colours are written as lists of four numbers, which ReadProperty turns into the same kind of
// vector. Properties with an empty texture are left out.
Foundation::Value MaterialProperties::ToValue() const {
    const Dictionary result;
    for (const Entry &entry : entries) {
        if (const float *number = std::get_if<float>(&entry.value))
            result.Set(entry.name.Text(), *number);
        else if (const Vector4 *vector = std::get_if<Vector4>(&entry.value))
            result.Set(entry.name.Text(), List{vector->x, vector->y, vector->z, vector->w});
        else if (const Ref<Texture> &texture = std::get<Ref<Texture>>(entry.value))
            result.Set(entry.name.Text(), texture->Name());
    }
    return result;
}

// --- Shaders ---

// Reads a default value such as "0.5" or "vec4(1, 0, 0, 1)".
static Vector4 ReadNumbers(std::string text) {
    // Without a bracket, find returns npos, and npos + 1 is 0, so nothing is erased. "vec4(1, 0,
    // 0, 1)" becomes "1, 0, 0, 1)".
    text.erase(0, text.find('(') + 1);
    std::ranges::replace(text, ',', ' ');
    std::istringstream numbers(text);
    Vector4 result;
    // Reading stops at the closing bracket or the end of the text. "0.5" sets only x, which is the
    // part that a float property uses.
    numbers >> result.x >> result.y >> result.z >> result.w;
    return result;
}

// Finds the properties in lines such as "uniform float _Fill = 0.5;".
static MaterialProperties FindProperties(const std::string &code) {
    static constexpr std::string_view keyword = "uniform ";
    MaterialProperties defaults;
    for (size_t at = code.find(keyword); at != std::string::npos; at = code.find(keyword, at + 1)) {
        // For "uniform float _Fill = 0.5;" this is "float _Fill = 0.5". The part before the equals
        // sign gives type and name, the part after it the value.
        std::string declaration = code.substr(at + keyword.size(), code.find(';', at) - at - keyword.size());
        const size_t equals = declaration.find('=');
        const Vector4 value = equals == std::string::npos ? Vector4() : ReadNumbers(declaration.substr(equals + 1));
        std::istringstream words(declaration.substr(0, equals));
        std::string type;
        std::string name;
        words >> type >> name;
        // Only names with an underscore in front are properties; other uniforms get no default.
        if (!name.starts_with('_'))
            continue;
        if (type == "float")
            defaults.Set(name, value.x);
        else if (type == "vec4")
            defaults.Set(name, value);
        else if (type == "sampler2D")
            defaults.Set(name, Ref<Texture>());
    }
    return defaults;
}

// The first shader gets number 1, so 0 belongs to none.
static int lastShader = 0;

Shader::Shader(std::string name, const std::string &code)
    : name(std::move(name)), number(++lastShader), code(std::string(preamble) + code), defaults(FindProperties(code)) {}

// Made on the first call and shared by all who ask for a shader without a name.
const std::shared_ptr<const Shader> &Shader::Usual() {
    static const auto usual = std::make_shared<const Shader>("", std::string(usualCode));
    return usual;
}

static constinit ProcessWide<std::map<std::string, std::shared_ptr<const Shader>>> shaders;

std::shared_ptr<const Shader> Shader::Named(const std::string &name) {
    if (name.empty())
        return Usual();
    // The entry is added before loading and stays null if there is no such file. The error is
    // therefore reported once, and later calls return null without looking again.
    const auto [entry, isNew] = shaders.Get().try_emplace(name);
    if (isNew) {
        if (const std::optional<std::string> code = ContentLoader::Current().LoadText(name + ".glsl"))
            entry->second = std::make_shared<const Shader>(name, *code);
        else
            Console::ContentError("There is no shader \"" + name + "\"");
    }
    return entry->second;
}

}
