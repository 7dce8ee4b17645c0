/*
 * Converts between a vector of one of five types and the texts of up to four fields. SetValue
 * remembers the vector, writes its components without raising an event and hides the rows that it
 * doesn't need. When an edit ends, OnChangeValue reads the fields back into a vector of the same
 * type and raises OnValuesChange. So SetValue has to come first; until then edits are ignored.
 */
#include "Engine/UI/Desktop/PexlarVectorInput.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

#include <charconv>

namespace Norvex {

void PexlarVectorInput::Describe(TypeDescription<PexlarVectorInput> type) {
    type.Base<Component>().Fields<&PexlarVectorInput::inputs, &PexlarVectorInput::labels>();
}
DESCRIBED_TYPE(PexlarVectorInput, "Norvex.PexlarVectorInput")

template <typename Vector>
static auto ComponentsOf(Vector &vector) {
    using Number = std::remove_reference_t<decltype((vector.x))>;
    // The pointers lead into the given vector, so writing through them changes it, and they are
    // valid no longer than it is.
    std::vector<Number *> components{&vector.x, &vector.y};
    if constexpr (requires { vector.z; })
        components.push_back(&vector.z);
    if constexpr (requires { vector.w; })
        components.push_back(&vector.w);
    return components;
}

static std::string ComponentText(int value) { return ToText(value); }
// Returns the number without an exponent, which a field for decimals would not accept.
static std::string ComponentText(float value) {
    // Gives 0.0000001 where the shorter form would be 1e-07. The longest results, for tiny
    // numbers, still fit in 64 characters.
    char text[64];
    return {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed).ptr};
}

void PexlarVectorInput::OnCreated() {
    for (const Ref<TextField> &input : inputs)
        input->EditEnded.Add(Delegate(this, &PexlarVectorInput::OnChangeValue));
}

void PexlarVectorInput::SetValue(const VectorValue &value, std::span<const std::string> labelOverrides) {
    vectorType = value;
    std::visit(
        [this](const auto &vector) {
            const auto components = ComponentsOf(vector);
            constexpr bool isWhole = std::is_same_v<std::decay_t<decltype(vector.x)>, int>;
            for (const Ref<TextField> &input : inputs)
                input->SetContentType(isWhole ? TextFieldContent::Integer : TextFieldContent::Decimal);
            const auto textOf = [&](size_t i) {
                return i < components.size() ? std::optional(ComponentText(*components[i])) : std::nullopt;
            };
            // x and y exist in every type of VectorValue, so they are read without a check.
            SetTextInternal(*textOf(0), *textOf(1), textOf(2), textOf(3));
            for (size_t i = 2; i < inputs.size(); ++i)
                inputs[i]->GetTransform()->Parent()->Host()->SetActive(i < components.size());
        },
        value);
    for (size_t i = 0; i < std::min(labels.size(), labelOverrides.size()); ++i)
        labels[i]->SetText(labelOverrides[i]);
}

void PexlarVectorInput::SetTextInternal(const std::string &x, const std::string &y, const std::optional<std::string> &z,
                                        const std::optional<std::string> &w) {
    inputs.at(0)->SetTextWithoutNotify(x);
    inputs.at(1)->SetTextWithoutNotify(y);
    if (z)
        inputs.at(2)->SetTextWithoutNotify(*z);
    if (w)
        inputs.at(3)->SetTextWithoutNotify(*w);
}

void PexlarVectorInput::SetInteractable(bool interactable) {
    for (const Ref<TextField> &input : inputs)
        input->SetInteractable(interactable);
}

void PexlarVectorInput::OnChangeValue(const std::string &) {
    if (!vectorType)
        return;
    // Works on a copy, whose type selects int or float parsing. Its old components don't matter,
    // since they are all overwritten or the copy is dropped.
    VectorValue value = *vectorType;
    const bool isRead = std::visit(
        [this](auto &vector) {
            const auto components = ComponentsOf(vector);
            for (size_t i = 0; i < components.size(); ++i) {
                const auto number =
                    TryParse<std::remove_pointer_t<std::decay_t<decltype(components[i])>>>(inputs.at(i)->Text());
                // One field that can't be read stops the whole change, and no event is raised.
                if (!number)
                    return false;
                *components[i] = *number;
            }
            return true;
        },
        value);
    if (isRead)
        OnValuesChange.Raise(value);
}

}
