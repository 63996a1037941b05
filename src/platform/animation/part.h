#pragma once

#include "platform/animation/clip.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/area.h"

namespace engine {

// A node that an animator moves. While clips change one of its values that value is held; it is given back as it was
// once no clip wants it any more, and belongs to the code until the next one does.
class Part {
public:
    explicit Part(std::string name) : name(std::move(name)) {}
    static Node* Find(Node& animator, const std::string& name);
    // Looks for its node anew: what has been in the pool is no longer remembered.
    void Bind(Node& animator);

    // One picture: what the clips make of it, then the share in which that has replaced the picture before.
    void Clear() { driven = switched = 0; }
    float Rest(Channel channel);
    void Move(Channel channel, float value);
    void Show(const std::string& picture);
    void Write(float share);
    // Calls what the nodes switched on or off have to say, so it comes last.
    void SetActive(bool value);
    void RestoreActive();

    void BeginFade() { from = shown; }

    const std::string name;

private:
    enum Switched : uint8_t { Picture = 1, Active = 2 };
    bool IsThere() const { return node && node->Parent() == parent; }   // code may have taken it out
    Vec2 Place() const { return area ? area->Shift() : node->Place(); }
    float Read(Channel channel) const;
    void Apply() const;

    Ref<Node> node;
    Node* parent = nullptr;
    Ref<Visual> drawn;   // the group, where there is one
    Ref<Sprite> sprite;
    Ref<Area> area;   // which moves the node when the screen's layout changes

    uint16_t held = 0, driven = 0;             // channels
    std::array<float, channelCount> rest{};    // as code and template have it
    std::array<float, channelCount> from{};    // when the clip began
    std::array<float, channelCount> now{};     // what the clips say
    std::array<float, channelCount> shown{};   // between the two
    uint8_t heldSwitches = 0, switched = 0;
    std::string restPicture;
    bool restActive = true;
};

}   // namespace engine
