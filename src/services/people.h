#pragma once

#include "services/subject.h"

#include <map>
#include <string>
#include <vector>

namespace game {
class ChatMessage;
class PlayerInfoListMessage;
class PlayerReportMessage;
class PrivateMessage;
}

namespace services {

/// Who plays on which side, and what people say and are to each other: records, teams, talk, friends, clans.
class People : public Subject {
public:
    using Subject::Subject;
    void OnJoined(Guest &guest) override;
    void OnGone(Guest &guest) override;
    void OnFrame() override;
    void OnCommand(Guest &from, const game::ClientCommandMessage &message) override;

    void OnOwnRecord(Guest &from, const game::PlayerInfoListMessage &message);
    void OnChat(Guest &from, const game::ChatMessage &message);
    void OnPrivateMessage(Guest &from, const game::PrivateMessage &message);
    void OnReport(Guest &from, const game::PlayerReportMessage &message);

    /// Fields of somebody's record, by the bits of `MPPlayerInfoField`. How he stands to the reader is each reader's
    /// own.
    void Tell(const Guest &about, int fields, int except = 0);
    void TellOne(const Guest &to, const Guest &about, int fields);
    void TellLevel(Guest &guest); // when his kills have made a new one
    void KickFromClan(Guest &from, int player, const std::string &reason);

    std::vector<std::string> talk; // what was said last, and by whom

private:
    int Reported(const Guest &by, const game::PlayerReportMessage &message) const; // account, 0: nobody
    int RelationOf(const Guest &guest, const Guest &to) const;
    bool MayJoin(const Guest &guest, int team) const;
    void AskFriendship(Guest &from, Guest &other, int value);
    void Block(Guest &from, Guest &other, int value);

    // people_clans.cpp
    void InviteToClan(Guest &from, Guest &other, int value);
    void TakeClan(Guest &guest); // as the records say, and everybody hears
    void TellClans(const Guest &to, int only = 0);
    void TellMembers(const Guest &to);
    void TellRank(const Guest &about, int rank);
    void ClanLeft(int clan); // nobody of it is here any more
    Guest *Member(const Guest &from, int player) const;

    struct Asked {
        int who = 0, whom = 0; // accounts
        double until = 0;
    };
    std::vector<Asked> friendships, invitations;
    struct Known {
        int number = 0, account = 0;
        std::string name;
    };
    std::vector<Known> gone; // who left lately, the last at the end
    Asked *Find(std::vector<Asked> &list, const Guest &who, const Guest &whom);
};

}
