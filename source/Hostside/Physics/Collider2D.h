#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <vector>

class b2Fixture;

namespace Hostside {

class Body2D;
class Collider2D;

// A contact between two colliders. `own` belongs to the listener.
struct Contact2D {
    Collider2D *own;
    Collider2D *other;
    Vector2 point;
    // Points away from the own collider.
    Vector2 normal;
    // The speed at which the colliders met, in units a second.
    float speed;
};

// Implemented by components that react to touches of the colliders on their object. If the object has a body, this
// includes all colliders that move with the body. If either collider is a trigger, the OnTrigger functions are called.
class IContactListener {
public:
    virtual ~IContactListener() = default;

    virtual void OnCollisionEnter(const Contact2D &contact) {}
    virtual void OnCollisionExit(const Contact2D &contact) {}
    virtual void OnTriggerEnter(Collider2D &other) {}
    virtual void OnTriggerExit(Collider2D &other) {}
};

// A shape that bodies bounce off, slide along or, when it is a trigger, fall through. It moves with the body on its
// object, or with that of the nearest ancestor; without a body it stands still. Two colliders meet only if one of them
// belongs to a dynamic body.
class Collider2D : public Component {
public:
    bool IsTrigger() const { return isTrigger; }
    void SetTrigger(bool is) { isTrigger = is; }
    // From 0 to 1.
    float Friction() const { return friction; }
    void SetFriction(float factor) { friction = factor; }
    float Bounciness() const { return bounciness; }
    void SetBounciness(float factor) { bounciness = factor; }

    Body2D *Body() const;

    static void Describe(TypeDescription<Collider2D> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Adds the middle of a circle, or the corners of a convex shape, in units of the object. Only the first 8 corners
    // are used.
    virtual void AddCorners(std::vector<Vector2> &corners) const = 0;
    virtual float Radius() const { return 0; }

private:
    friend class PhysicsWorld;

    bool isTrigger = false;
    float friction = 0.4f;
    float bounciness = 0;

    b2Fixture *fixture = nullptr;
    // The shape from which the fixture was made, relative to the body that it moves with.
    std::vector<Vector2> builtCorners;
    float builtRadius = 0;
};

class CircleCollider2D final : public Collider2D {
public:
    const Vector2 &Offset() const { return offset; }
    void SetOffset(const Vector2 &newOffset) { offset = newOffset; }
    float Radius() const override { return radius; }
    void SetRadius(float newRadius) { radius = newRadius; }

    static void Describe(TypeDescription<CircleCollider2D> type);

protected:
    void AddCorners(std::vector<Vector2> &corners) const override { corners.push_back(offset); }

private:
    Vector2 offset;
    float radius = 0.5f;
};

class BoxCollider2D final : public Collider2D {
public:
    const Vector2 &Offset() const { return offset; }
    void SetOffset(const Vector2 &newOffset) { offset = newOffset; }
    const Vector2 &Size() const { return size; }
    void SetSize(const Vector2 &newSize) { size = newSize; }

    static void Describe(TypeDescription<BoxCollider2D> type);

protected:
    void AddCorners(std::vector<Vector2> &corners) const override;

private:
    Vector2 offset;
    Vector2 size = Vector2::One;
};

class PolygonCollider2D final : public Collider2D {
public:
    const std::vector<Vector2> &Points() const { return points; }
    void SetPoints(std::vector<Vector2> corners) { points = std::move(corners); }

    static void Describe(TypeDescription<PolygonCollider2D> type);

protected:
    void AddCorners(std::vector<Vector2> &corners) const override { corners = points; }

private:
    std::vector<Vector2> points;
};

}

using namespace Hostside;
