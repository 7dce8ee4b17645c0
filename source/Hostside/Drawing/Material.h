#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Shader.h"

namespace Hostside {

// Adding makes light: nothing gets darker. Multiplying can only darken.
enum class BlendMode { Normal, Additive, Multiply };

// A shader with what it is told:
//
//     { "type": "Material", "shader": "effects/Flash", "properties": { "_FlashAmount": 0.5, "_Color": "#FFD040" } }
//
// Renderers share it; one that needs other values has overrides or a copy of its own.
class Material final : public DataAsset {
public:
    static Owned<Material> Create(std::string_view shader = {}, BlendMode blend = BlendMode::Normal);

    const Hostside::Shader &Shader() const { return *shader; }
    // An empty name is the usual one.
    void SetShader(std::string_view name);
    BlendMode Blend() const { return blend; }
    void SetBlend(BlendMode mode) { blend = mode; }
    // Where solid shapes hide each other by depth, whatever their order.
    bool UsesDepth() const { return usesDepth; }
    void SetUsesDepth(bool uses) { usesDepth = uses; }

    // Whether the shader knows it, or this material has it anyway.
    bool HasProperty(PropertyName name) const;
    // Where nothing was set, what the shader has.
    float GetFloat(PropertyName name) const;
    void SetFloat(PropertyName name, float value) { values.Set(name, value); }
    Color GetColor(PropertyName name) const;
    void SetColor(PropertyName name, const Color &color) { values.SetColor(name, color); }
    Vector4 GetVector(PropertyName name) const;
    void SetVector(PropertyName name, const Vector4 &value) { values.Set(name, value); }
    Texture *GetTexture(PropertyName name) const;
    void SetTexture(PropertyName name, Texture *texture) { values.Set(name, Ref<Texture>(texture)); }
    const MaterialProperties &Values() const { return values; }

    // How the picture lies on the shape: repeated so many times, moved by so much of itself.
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

// The part of a component that holds the material it is drawn with.
class Painted {
public:
    // None for the usual one. It is shared: what is changed in it changes for all.
    Hostside::Material *SharedMaterial() const { return material.Get(); }
    void SetSharedMaterial(Hostside::Material *newMaterial);
    // A copy for this component alone, made at the first call.
    Hostside::Material *Material();

protected:
    ~Painted() = default;

    Ref<Hostside::Material> material;

private:
    Owned<Hostside::Material> ownMaterial;
};

}

using namespace Hostside;
