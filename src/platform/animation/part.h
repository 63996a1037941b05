#pragma once

#include "platform/animation/clip.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/area.h"

namespace engine {

// A node driven by an animator. While a clip animates a channel, the part holds that channel's rest value. Once no clip
// drives it, the rest value is restored and game code owns the channel again.
class Part {
public:
    explicit Part(std::string name) : name(std::move(name)) {}
    static Node* Find(Node& animator, const std::string& name);
    // Looks the node up again, since pooling invalidates Refs.
    void Bind(Node& animator);

    // Each frame: Clear, accumulate the clips' values, then Write with the cross-fade weight.
    void Clear() { driven = switched = 0; }
    float Rest(Channel channel);
    void Move(Channel channel, float value);
    void Show(const std::string& picture);
    void Write(float blend);
    // These run the nodes' enable and disable hooks, so call them last.
    void SetActive(bool value);
    void RestoreActive();

    void BeginFade() { from = shown; }

    const std::string name;

private:
    enum Switched : uint8_t { Picture = 1, Active = 2 };
    bool IsThere() const { return node && node->Parent() == parent; }   // game code may have reparented it
    Vec2 Place() const { return area ? area->Shift() : node->Place(); }
    float Read(Channel channel) const;
    void Apply() const;

    Ref<Node> node;
    Node* parent = nullptr;
    Ref<Visual> drawn;   // the Group, if the node has one
    Ref<Sprite> sprite;
    Ref<Area> area;   // if set, position is animated as its offset

    uint16_t held = 0, driven = 0;             // channel bit masks
    std::array<float, channelCount> rest{};    // before animation
    std::array<float, channelCount> from{};    // at the start of the cross-fade
    std::array<float, channelCount> now{};     // this frame's clip values
    std::array<float, channelCount> shown{};   // cross-fade result
    uint8_t heldSwitches = 0, switched = 0;
    std::string restPicture;
    bool restActive = true;
};

}   // namespace engine
