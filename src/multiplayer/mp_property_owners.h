#pragma once

#include "core/game.h"

namespace game {

class ServiceAnswer;

struct PropertyOwnerInfo {
    bool owned = false;
    int value = 0; // dollars
    int ownerId = 0;
    std::string ownerName; // with the clan's tag
    int ownerTeam = 0;
};

/// Who owns the houses and businesses. The game server only tells the number of the list; the list comes from the web
/// service.
class MPPropertyOwners : public Component {
public:
    enum Type : int { House = 1, Business = 2 };
    static inline Ref<MPPropertyOwners> Instance;

    int serverUpdates = 0, loadedUpdates = 0;
    std::vector<PropertyOwnerInfo> houseOwners, businessOwners;
    RoutineHandle loadRoutine;
    float loadStartTime = -9999; // seconds
    float toldAt = -9999;        // the list's number, which also answers an offer that was refused

    void SetUpdates(int revision);
    bool IsOwnersUpdated() const { return serverUpdates == loadedUpdates; }
    void RequestUpdatedOwners();
    bool IsPropertyValid(int type, int index) const { return Find(type, index); }
    bool IsPropertyOwned(int type, int index) const;
    int GetPropertyValue(int type, int index) const;
    int GetPropertyMinimumOffer(int type, int index) const;
    int GetPropertyOwnerId(int type, int index) const;
    std::string GetPropertyOwnerName(int type, int index) const;
    int GetPropertyOwnerTeam(int type, int index) const;
    void TmpPropertyInfo(int type, int index, int ownerId, int value);
    bool ReadOwners(const ServiceAnswer &answer);

private:
    void OnCreated() override;
    Routine Load();
    const PropertyOwnerInfo *Find(int type, int index) const;
};

}
