#pragma once

#include "Foundation/Asset.h"

#include "Engine/Utilities/DataId.h"

#include <unordered_map>

// How a piece of clothing gets onto a companion. Its model has named points; a definition says what is put onto one of
// them, or that the point is hidden.
namespace Tarrowby {

class AttachmentPointId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<AttachmentPointId> type);
};

// One of the looks of a companion's model.
class AvatarViewSkinId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<AvatarViewSkinId> type);
};

class AttachmentDefinition : public Norvex::DataId {
public:
    enum AttachmentOperation : int32_t { ATTACH, DISABLE_POINT };

    // The AttachmentInstance for this skin, or null.
    virtual const WeakReference *GetAsset(const AvatarViewSkinId *skin) const = 0;
    // Whether the operation DISABLE_POINT applies to this skin. ATTACH ignores this.
    virtual bool ShouldApply(const AvatarViewSkinId *skin) const { return true; }

    static void Describe(TypeDescription<AttachmentDefinition> type);

    AttachmentOperation operation = ATTACH;
    Ref<AttachmentPointId> point;
};

// Puts on a different piece of clothing for each skin of the model.
class LegacyAttachmentDefinition final : public AttachmentDefinition {
public:
    struct AttachmentReference {
        static void Describe(TypeDescription<AttachmentReference> type);

        Ref<AvatarViewSkinId> skin;
        WeakReference attachmentAsset;
    };

    const WeakReference *GetAsset(const AvatarViewSkinId *skin) const override;
    // Adds a piece. A second one for the same skin is reported and left out.
    void AddAttachment(AttachmentReference reference);

    static void Describe(TypeDescription<LegacyAttachmentDefinition> type);

    std::vector<AttachmentReference> skins;
};

// Puts on the same piece for every skin of the model.
class NewAttachmentDefinition final : public AttachmentDefinition {
public:
    const WeakReference *GetAsset(const AvatarViewSkinId *) const override { return &attachmentAsset; }
    static void Describe(TypeDescription<NewAttachmentDefinition> type);

    WeakReference attachmentAsset;
};

// Puts nothing on. Hides the part of the model at its point, such as an ear, if the skin is one of applicableSkinIds.
class NewConditionalAttachmentDefinition final : public AttachmentDefinition {
public:
    const WeakReference *GetAsset(const AvatarViewSkinId *) const override { return nullptr; }
    bool ShouldApply(const AvatarViewSkinId *skin) const override;
    static void Describe(TypeDescription<NewConditionalAttachmentDefinition> type);

    std::vector<Ref<AvatarViewSkinId>> applicableSkinIds;
};

// A set of definitions, at most one for each point.
class AttachmentSet {
public:
    using Definitions = std::vector<Ref<AttachmentDefinition>>;
    using Identity = Ref<AttachmentPointId>::Identity;
    using Map = std::unordered_map<Ref<AttachmentPointId>, Ref<AttachmentDefinition>, Identity, Identity>;

    AttachmentSet() = default;
    // Throws a DuplicateKeyError if two definitions are for one point.
    explicit AttachmentSet(const Definitions &definitions);

    bool HasPoint(const Ref<AttachmentPointId> &point) const { return attachments.contains(point); }
    AttachmentDefinition *Get(const Ref<AttachmentPointId> &point) const;
    // Adds the definitions. Each replaces an earlier one for the same point.
    void Merge(const AttachmentSet &other);
    void Merge(const Definitions &definitions);
    void Clear() { attachments.clear(); }

    Map::const_iterator begin() const { return attachments.begin(); }
    Map::const_iterator end() const { return attachments.end(); }

private:
    Map attachments;
};

}
