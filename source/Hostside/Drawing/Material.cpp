/*
 * Combines a shader with the values set for it. Reading a number or vector looks in the material's
 * own values first and then falls back to the shader's defaults. Painted adds sharing on top: a
 * component uses a common material until it asks for a copy of its own.
 */
#include "Hostside/Drawing/Material.h"

#include "Foundation/Describe.h"

namespace Hostside {

static const PropertyName colorName("_Color");
static const PropertyName textureName("_MainTex");

DESCRIBED_ENUM(BlendMode, "Hostside.BlendMode", {"Normal", BlendMode::Normal}, {"Additive", BlendMode::Additive},
               {"Multiply", BlendMode::Multiply})

void Material::Describe(TypeDescription<Material> type) {
    type.Base<DataAsset>()
        .Field<&Material::shaderName>("shader")
        .Fields<&Material::blend, &Material::usesDepth>()
        .Field<&Material::values>("properties")
        .Fields<&Material::textureScale, &Material::textureOffset>();
}
DESCRIBED_TYPE(Material, "Hostside.Material")

Owned<Material> Material::Create(std::string_view shader, BlendMode blend) {
    Owned<Material> material = CreateAsset<Material>();
    material->SetShader(shader);
    material->blend = blend;
    return material;
}

// Loading fills in only the name, so the shader itself is looked up here.
void Material::OnLoaded() { SetShader(shaderName); }

void Material::SetShader(std::string_view name) {
    shaderName = name;
    shader = Shader::Named(shaderName);
    // `shader` must never be null, since the getters use it unchecked. The name that was asked for
    // is kept even if no shader has it.
    if (!shader)
        shader = Shader::Usual();
}

bool Material::HasProperty(PropertyName name) const {
    return name == colorName || name == textureName || shader->Defaults().Find(name) || values.Find(name);
}

float Material::GetFloat(PropertyName name) const { return values.GetFloat(name, shader->Defaults().GetFloat(name)); }

Vector4 Material::GetVector(PropertyName name) const {
    // Without a value of its own, "_Color" is white, whatever the shader's defaults say. GetColor
    // gets the same through this method.
    const Vector4 usual = name == colorName ? Vector4(1, 1, 1, 1) : shader->Defaults().GetVector(name);
    return values.GetVector(name, usual);
}

Color Material::GetColor(PropertyName name) const {
    const Vector4 vector = GetVector(name);
    return {vector.x, vector.y, vector.z, vector.w};
}

Texture *Material::GetTexture(PropertyName name) const { return values.GetTexture(name); }

void Painted::SetSharedMaterial(Hostside::Material *newMaterial) {
    material = newMaterial;
    // The copy is freed unless it is the very material being set, which `material` now refers to.
    if (newMaterial != ownMaterial.get())
        ownMaterial = nullptr;
}

Material *Painted::Material() {
    // Copies at the first call, and again if something else has set `material` since.
    if (!ownMaterial || material != ownMaterial.get()) {
        // The copy is complete before the assignment frees an older one. From then on
        // SharedMaterial returns the copy too.
        ownMaterial = material ? CopyOf(*material) : Hostside::Material::Create();
        material = ownMaterial.get();
    }
    return ownMaterial.get();
}

}
