#pragma once

#include <map>

#include "platform/scene/stage.h"

class Bullet;
class Flare;
class Pooled;

// Shots, effects, enemies and pickups are taken from here and given back, never made per shot.
// Each battle has its own pool, which goes with the scene.
//
// Whatever is taken knows its own way back; all returns lead there. Going back ends every Ref, routine, delayed call
// and tween, so a return that comes too late does nothing. What must be fresh in each life stands in one struct that
// Component::Taken resets.
//
// Shots that have left the screen for good come back by themselves, and so do shots and effects that switch themselves
// off. Enemies never do.
class Pooling : public Component {
public:
    // Made when there is none.
    static Pooling& Instance();

    // From "Prefabs/" + folder + name; the folder ends with "/". None, with a line in the log, if there is no such
    // template. Without a position they appear above the screen.
    Node* SpawnObject(std::string_view name, std::string_view folder) { return SpawnObject(name, true, folder); }
    Node* SpawnObject(std::string_view name, bool isEnable, std::string_view folder);
    Node* SpawnObject(std::string_view name, Vec2 position, bool isEnable, std::string_view folder) {
        return SpawnObject(name, position, 0, isEnable, folder);
    }
    Node* SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable, std::string_view folder);
    Node* SpawnEnemy(std::string_view name, bool active) { return SpawnObject(name, active, "Enemies/"); }
    Bullet* SpawnBullet(std::string_view name, std::string_view extraFolder = "");
    Flare* SpawnFlare(std::string_view name);
    Node* SpawnBulletExplode(std::string_view name, Vec2 position) {
        return SpawnObject(name, position, true, "Effects/");
    }
    Node* SpawnFlareExplode(std::string_view name, Vec2 position) { return SpawnBulletExplode(name, position); }
    Node* SpawnEnemyExplode(std::string_view name, Vec2 position) { return SpawnBulletExplode(name, position); }

    // At once, or after some real seconds. None is allowed.
    void ReturnObject(Node* object, float delayTime = 0);
    void ReturnBullet(Bullet* bullet, float delayTime = 0);
    void ReturnFlare(Flare* flare, float delayTime = 0);
    void ReturnBulletExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }
    void ReturnFlareExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }
    void ReturnEnemyExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }

    // How many of a name wait here.
    int ObjectCount(std::string_view name) const;
    // Destroys some of those, but only when others are left.
    void ReleseObject(std::string_view name, int count);
    // Before a level: as many wait as it needs at one time. `prepare` sees each new one once.
    void Provide(std::string_view name, std::string_view folder, int count,
                 const std::function<void(Node&)>& prepare = {});

    void Created() override;
    void LateFrame() override;

private:
    friend class Pooled;

    // All that are made from one template.
    struct Shelf {
        const Template* made;
        Node* home;   // of those that wait; never active
        bool canStray, returnsWhenOff;
    };
    Shelf* FindShelf(std::string_view name, std::string_view folder);
    Node* Make(const Shelf& shelf, const std::function<void(Node&)>& prepare = {});
    Node* Take(std::string_view name, std::string_view folder);
    template <class Type>
    Type* SpawnShot(std::string_view name, std::string_view folder);
    Routine ReturnLater(Ref<Node> object, float delayTime);

    static inline Ref<Pooling> instance;
    std::map<std::string, Shelf> shelves;   // by the template's path in small letters
    std::vector<Ref<Pooled>> switchedOff;   // by themselves, in this frame
    AUTHORED(Component)
};
