#pragma once

#include "platform/animation/clip.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/layout.h"

namespace engine {

// A node driven by an animator. While a clip animates a channel, the part holds that channel's rest value. Once no clip
// drives it, the rest value is restored and game code owns the channel again.
class AnimatedPart {
public:
    explicit AnimatedPart(std::string name) : name(std::move(name)) {}
    static Node* Find(Node& animator, const std::string& name);
    // Looks the node up again, since pooling invalidates Refs.
    void Bind(Node& animator);

    // Each frame: Clear, accumulate the clips' values, then Write with the cross-fade weight.
    void Clear() { driven = drivenDiscrete = 0; }
    float RestValue(Channel channel);
    void Accumulate(Channel channel, float value);
    void SetSprite(const std::string& picture);
    void Write(float blend);
    // These run the nodes' enable and disable hooks, so call them last.
    void SetActive(bool value);
    void RestoreActive();

    void BeginFade() { fadeFrom = blended; }

    const std::string name;

private:
    enum DiscreteFlag : uint8_t { SpriteFlag = 1, ActiveFlag = 2 };
    bool IsAttached() const { return node && node->Parent() == parent; }   // game code may have reparented it
    Vec2 Position() const { return layout ? layout->Offset() : node->LocalPosition(); }
    float Read(Channel channel) const;
    void Apply() const;

    Ref<Node> node;
    Node* parent = nullptr;
    Ref<Visual> visual;   // the Group, if the node has one
    Ref<Sprite> sprite;
    Ref<Layout> layout;   // if set, position is animated as its offset

    uint16_t held = 0, driven = 0;                // channel bit masks
    std::array<float, channelCount> rest{};       // before animation
    std::array<float, channelCount> fadeFrom{};   // at the start of the cross-fade
    std::array<float, channelCount> sampled{};    // this frame's clip values
    std::array<float, channelCount> blended{};    // cross-fade result
    uint8_t heldDiscrete = 0, drivenDiscrete = 0;
    std::string restSprite;
    bool restActive = true;
};

}   // namespace engine
