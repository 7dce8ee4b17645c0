#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Shader.h"

namespace Hostside {

// Additive makes light: nothing gets darker. Multiply can only darken.
enum class BlendMode { Normal, Additive, Multiply };

// A shader with its properties:
//
//     { "type": "Material", "shader": "effects/Flash", "properties": { "_FlashAmount": 0.5, "_Color": "#FFD040" } }
//
// Renderers share materials. A renderer that needs other values has overrides or a copy of its own.
class Material final : public DataAsset {
public:
    static Owned<Material> Create(std::string_view shader = {}, BlendMode blend = BlendMode::Normal);

    const Hostside::Shader &Shader() const { return *shader; }
    // An empty name means the default shader.
    void SetShader(std::string_view name);
    BlendMode Blend() const { return blend; }
    void SetBlend(BlendMode mode) { blend = mode; }
    // Whether solid shapes hide each other by depth, whatever their order.
    bool UsesDepth() const { return usesDepth; }
    void SetUsesDepth(bool uses) { usesDepth = uses; }

    // Whether the shader has the property, or a value was set for it here.
    bool HasProperty(PropertyName name) const;
    // Returns the shader's default if no value was set.
    float GetFloat(PropertyName name) const;
    void SetFloat(PropertyName name, float value) { values.Set(name, value); }
    Color GetColor(PropertyName name) const;
    void SetColor(PropertyName name, const Color &color) { values.SetColor(name, color); }
    Vector4 GetVector(PropertyName name) const;
    void SetVector(PropertyName name, const Vector4 &value) { values.Set(name, value); }
    Texture *GetTexture(PropertyName name) const;
    void SetTexture(PropertyName name, Texture *texture) { values.Set(name, Ref<Texture>(texture)); }
    const MaterialProperties &Values() const { return values; }

    // How often the picture is repeated on the shape, and how far it is moved, where 1 is the whole picture.
    const Vector2 &TextureScale() const { return textureScale; }
    void SetTextureScale(const Vector2 &scale) { textureScale = scale; }
    const Vector2 &TextureOffset() const { return textureOffset; }
    void SetTextureOffset(const Vector2 &offset) { textureOffset = offset; }

    static void Describe(TypeDescription<Material> type);

protected:
    void OnLoaded() override;

private:
    std::string shaderName;
    std::shared_ptr<const Hostside::Shader> shader = Shader::Usual();
    BlendMode blend = BlendMode::Normal;
    bool usesDepth = false;
    MaterialProperties values;
    Vector2 textureScale = Vector2::One;
    Vector2 textureOffset;
};

// The base class that holds the material of a component.
class Painted {
public:
    // Null for the default material. A material is shared: changes in it show wherever it is used.
    Hostside::Material *SharedMaterial() const { return material.Get(); }
    void SetSharedMaterial(Hostside::Material *newMaterial);
    // A copy of the material for this component alone, made at the first call.
    Hostside::Material *Material();

protected:
    ~Painted() = default;

    Ref<Hostside::Material> material;

private:
    Owned<Hostside::Material> ownMaterial;
};

}

using namespace Hostside;
