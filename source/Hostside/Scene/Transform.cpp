/*
 * Links the objects of a scene into a tree and works out their placement in the world from local
 * values. The setters store a local value and mark the matrices from there downwards as out of
 * date; LocalToWorld() then recalculates them on demand, going up to the nearest ancestor whose
 * matrix is still current. A change of parent goes through LeaveSiblings, MarkMoved and Enter in
 * that order, because the sibling list is found through the parent and scene that are set at that
 * moment. Interface rectangles further up are told of changes through virtual calls.
 */
#include "Hostside/Scene/Transform.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/MissedSizes.h"
#include "Hostside/Scene/SceneChanges.h"
#include "Hostside/Scene/Stage.h"

#include <algorithm>

namespace Hostside {

// Deletes the children's objects, as the parent owns them. Nothing here takes the transform itself
// out of its parent's list; that is the work of LeaveSiblings.
Transform::~Transform() {
    for (Transform *child : children)
        std::unique_ptr<SceneObject>(child->host).reset();
}

void Transform::Describe(TypeDescription<Transform> type) {
    type.Base<Component>()
        .Field<&Transform::localPosition>("position")
        .Field<&Transform::localRotation>("rotation")
        .Field<&Transform::localScale>("scale");
}
DESCRIBED_TYPE(Transform, "Hostside.Transform")

// --- The hierarchy ---

std::vector<Transform *> *Transform::Siblings() const {
    if (parent)
        return &parent->children;
    // A root is listed by its scene. A child's own scene pointer isn't looked at, and SetParent
    // leaves it null.
    return host->scene ? &host->scene->roots : nullptr;
}

// The nearest parent that is a rectangle of the interface instead of a plain transform. Changes below plain transforms
// count as changes of the rectangle's children.
static Transform *NearestRectangle(Transform *parent) {
    // Compares the exact type, so any derived class ends the climb. The result is null if there
    // are only plain transforms up to the root.
    while (parent && typeid(*parent) == typeid(Transform))
        parent = parent->Parent();
    return parent;
}

// Parent and scene must be set before Siblings() is called, which reads both. The transform
// becomes the last sibling.
void Transform::Enter(Transform *newParent, Scene *scene) {
    parent = newParent;
    host->scene = scene;
    if (std::vector<Transform *> *siblings = Siblings())
        siblings->push_back(this);
    // The bool counts as 0 or 1, so changes to inactive objects aren't counted.
    SceneChanges::count += host->isActiveInHierarchy;
    OnParentChanged();
    if (Transform *rectangle = NearestRectangle(parent))
        rectangle->OnChildrenChanged();
}

// Leaves `parent` and the scene untouched, so Enter has to follow if the object lives on. The
// rectangle is told after the removal and sees the list without this child.
void Transform::LeaveSiblings() {
    if (std::vector<Transform *> *siblings = Siblings())
        std::erase(*siblings, this);
    SceneChanges::count += host->isActiveInHierarchy;
    if (Transform *rectangle = NearestRectangle(parent))
        rectangle->OnChildrenChanged();
}

// Puts this transform into the exact place of another one, with its placement, children and
// sibling index.
void Transform::TakeOver(Transform &replaced) {
    localPosition = replaced.localPosition;
    localRotation = replaced.localRotation;
    localScale = replaced.localScale;
    parent = replaced.parent;
    // Emptying the old list matters: the destructor of `replaced` would otherwise delete the
    // children that now belong here.
    children = std::exchange(replaced.children, {});
    // Code that remembers the old number, say 7, now finds 8 and recalculates its results.
    changes = replaced.changes + 1;
    for (Transform *child : children) {
        child->parent = this;
        child->MarkMoved();
    }
    // Needs the parent set above to find the right list. Replacing in place keeps the order of the
    // siblings.
    if (std::vector<Transform *> *siblings = Siblings())
        std::ranges::replace(*siblings, &replaced, this);
    replaced.parent = nullptr;
    OnLocalPositionSet();
}

void Transform::SetParent(Transform *newParent, bool worldPlacementStays) {
    if (newParent == parent)
        return;
    // IsChildOf is also true for the transform itself, so this rejects both itself and its
    // descendants, either of which would close the tree into a loop.
    if (newParent && newParent->IsChildOf(this))
        throw InvalidOperationError("\"" + Name() + "\" cannot be placed below itself");
    // Copied before the links change, since the cached matrix is overwritten later.
    const Matrix4x4 world = LocalToWorld();
    const Quaternion rotation = Rotation();
    host->RequireOwnLife();
    Scene *scene = newParent ? nullptr : host->GetScene();
    LeaveSiblings();
    // Needed even if the local placement stays, because another parent gives another world matrix.
    MarkMoved();
    Enter(newParent, scene);
    if (worldPlacementStays)
        PlaceBelow(newParent, world, rotation);
    Stage::Current().UpdateActivity(*host);
}

Transform *Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw OutOfRangeError("\"" + Name() + "\" has no child " + std::to_string(index));
    return children[size_t(index)];
}

int Transform::SiblingIndex() const {
    const std::vector<Transform *> *siblings = Siblings();
    return siblings ? int(std::ranges::find(*siblings, this) - siblings->begin()) : 0;
}

void Transform::SetSiblingIndex(int index) {
    std::vector<Transform *> *siblings = Siblings();
    if (!siblings)
        return;
    // Removed first, so that the index counts the other siblings. With three siblings and index 5,
    // two are left, the index is clamped to 2, and the transform ends up last.
    std::erase(*siblings, this);
    siblings->insert(siblings->begin() + std::clamp(index, 0, int(siblings->size())), this);
    SceneChanges::count += host->isActiveInHierarchy;
    if (Transform *rectangle = NearestRectangle(parent))
        rectangle->OnChildrenChanged();
}

void Transform::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

// Takes one name per level: "Header/Title" looks for "Header" here and for "Title" below it. Of
// several children with the same name only the first is searched, even if the rest of the path
// exists below another.
Transform *Transform::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const auto child = std::ranges::find(children, path.substr(0, slash), [](const Transform *t) { return t->Name(); });
    if (child == children.end())
        return nullptr;
    return slash == std::string_view::npos ? *child : (*child)->Find(path.substr(slash + 1));
}

Transform *Transform::Root() const {
    const Transform *root = this;
    while (root->parent)
        root = root->parent;
    return const_cast<Transform *>(root);
}

// Climbs from the transform itself towards the root. A null `other` gives false, as the climb then
// ends at null.
bool Transform::IsChildOf(const Transform *other) const {
    const Transform *level = this;
    while (level && level != other)
        level = level->parent;
    return level != nullptr;
}

// Components that are created but not active are noted in MissedSizes instead of being called;
// those not yet created are passed over.
void Transform::RaiseRectSizeChanged() const {
    Stage::Current().ForEachComponent(*host, [](Component &component) {
        if (component.IsActiveAndEnabled())
            Guarded([&component] { component.OnRectSizeChanged(); });
        else if (component.isCreated)
            MissedSizes::Add(component);
    });
}

// --- The placement ---

void Transform::MarkMoved() {
    // Everything below is out of date already, so the walk can stop. Two moves without a read in
    // between therefore raise `changes` by only 1, which is why Changes() updates the matrix
    // first.
    if (!isUpToDate)
        return;
    isUpToDate = false;
    ++changes;
    for (Transform *child : children)
        child->MarkMoved();
}

void Transform::SetLocalPosition(const Vector3 &position) {
    localPosition = position;
    MarkMoved();
    OnLocalPositionSet();
}

void Transform::SetLocalRotation(const Quaternion &rotation) {
    // Normalized on each call, so that rounding errors don't build up when Rotate is called again
    // and again.
    localRotation = rotation.Normalized();
    MarkMoved();
}

void Transform::SetLocalScale(const Vector3 &scale) {
    localScale = scale;
    MarkMoved();
}

const Matrix4x4 &Transform::LocalToWorld() const {
    if (!isUpToDate) {
        const Matrix4x4 local = Matrix4x4::TRS(localPosition, localRotation, localScale);
        // Brings the ancestors up to date first. This keeps the rule that a current matrix never
        // lies below an outdated one, on which the early return in MarkMoved depends.
        localToWorld = parent ? parent->LocalToWorld() * local : local;
        isUpToDate = true;
    }
    return localToWorld;
}

Vector3 Transform::Position() const { return parent ? parent->TransformPoint(localPosition) : localPosition; }

void Transform::SetPosition(const Vector3 &position) {
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

// Multiplies the local rotations up to the root, each parent on the left, instead of reading the
// matrix, where scale is mixed in.
Quaternion Transform::Rotation() const {
    Quaternion rotation = localRotation;
    for (const Transform *level = parent; level; level = level->parent)
        rotation = level->localRotation * rotation;
    return rotation;
}

void Transform::SetRotation(const Quaternion &rotation) {
    // Takes the parent's share out: 90 degrees in the world below a parent turned by 30 about the
    // same axis leaves 60.
    SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

// The scale that is left in a matrix once the rotation is taken out. Unlike Matrix4x4::Scale() it keeps the sign of
// each axis.
static Vector3 ScaleBeside(const Matrix4x4 &matrix, const Quaternion &rotation) {
    // Sends each axis through the matrix, turns it back and reads its own component. An x scale of
    // -2 gives -2 here, where a length would give 2.
    const Quaternion back = rotation.Inverse();
    return {(back * matrix.MultiplyVector(Vector3::Right)).x, (back * matrix.MultiplyVector(Vector3::Up)).y,
            (back * matrix.MultiplyVector(Vector3::Forward)).z};
}

Vector3 Transform::LossyScale() const { return ScaleBeside(LocalToWorld(), Rotation()); }

void Transform::PlaceBelow(const Transform *newParent, const Matrix4x4 &world, const Quaternion &rotation) {
    const Matrix4x4 local = newParent ? newParent->WorldToLocal() * world : world;
    // The rotation comes first, because the scale is measured against the new localRotation.
    SetLocalRotation(newParent ? newParent->Rotation().Inverse() * rotation : rotation);
    SetLocalScale(ScaleBeside(local, localRotation));
    SetLocalPosition(local.Position());
}

void Transform::LookAt(const Vector3 &point, const Vector3 &up) {
    SetRotation(Quaternion::LookRotation(point - Position(), up));
}

}
