// The request body that each operation of the real backend expects. Requests must have the same members in the same
// order, and each value must have the same type or be null.
#pragma once

#include <map>
#include <string>

#define USER R"("user_id":0,"api_token":"")"
#define USER_PRODUCT USER R"(,"product_id":0)"
#define REPORT R"("message":"","screenshot":"",)"

inline const std::map<std::string, std::string> backendOperations = {
    // Accounts
    {"updatestudent", "{" USER_PRODUCT R"(,"current_state":""})"},
    {"checkusername", R"({"username":"","type":0})"},
    {"getschools", "{" USER R"(,"school_name":"","country_id":0})"},
    {"getdetailsfromclasscode", R"({"class_code":"","product_id":0})"},
    {"updatemysettings",
     "{" USER R"(,"settings":{"date_of_birth":"","first_name":"","last_name":"","school_id":0,"class_id_maths":0,
          "class_id_english":0,"family_id":0,"username":"","password":"","parent_first_name":"","parent_last_name":"",
          "parent_email":""}})"},
    {"assignparent", R"({"student_id":0,"api_token":"","parent_email":"","parent_password":"","parent_user_id":0,
          "parent_api_token":""})"},
    {"unlockadult", "{" USER R"(,"type":0,"password":""})"},
    {"unlockadultbypin", "{" USER R"(,"pin":""})"},
    {"registerparent", R"({"first_name":"","last_name":"","email":"","password":"","product_id":0,"linking":false,
          "marketing_opt_in":false})"},
    {"registerhomestudent",
     R"({"parent_id":0,"api_token":"","product_id":0,"first_name":"","date_of_birth":"","last_name":""})"},
    {"registerschoolstudent",
     R"({"username":"","password":"","first_name":"","last_name":"","date_of_birth":"","product_id":0,"school_id":0,
          "class_id":0})"},
    {"authenticateparent",
     R"({"email":"","password":"","user_id":"","api_token":"","app_version":"","platform":"","product_id":0,
          "is_main_apps":true})"},
    {"authenticatestudent",
     R"({"username":"","api_token":"","password":"","login_token":"","app_version":"","platform":"","product_id":0})"},
    {"getgrowthbookfeatureenabled", "{" USER R"(,"feature_name":""})"},

    // Content
    {"checkdatabase", "{" USER_PRODUCT R"(,"date_from":"","country_id":0})"},
    {"getquestions", "{" USER_PRODUCT "}"},
    {"getconcepts", "{" USER_PRODUCT "}"},
    {"getcountries", "{" USER "}"},
    {"getares", "{" USER_PRODUCT "}"},

    // Learning
    {"recordexerciseattempt",
     R"({"exercise":{"question_attempts":[{"attempts":[{"time_taken":0,"correct":true,"incorrect_info":""}],
          "manipulatives":[0],"question_score":0.5,"question_id":0,"skipped":false}],"assessment_uuid":"","iteration":0,
          "exercise_attempt":0,"exercise_type_id":0,"added_extra_id":0,"attempt_date":"","previous_attempt_date":"",
          "concept_time_taken":0,"concept_stars":0,"concept_total_interactions":0,"concept_correct_first_attempts":0,
          "concept_type":"","user_id":0},"product_id":0,)" USER "}"},
    {"setreassessment", "{" USER_PRODUCT R"(,"enter_reassessment":false,"kelvra_age":0.5,"assessment_uuid":""})"},
    {"checkreassessment", "{" USER_PRODUCT "}"},
    {"getinitialdata", "{" USER_PRODUCT "}"},
    {"getaddedextras", "{" USER_PRODUCT "}"},
    {"removeaddedextra", "{" USER R"(,"added_extra_id":0})"},
    {"assignaddedextra",
     "{" USER R"(,"topic_id":0,"return_extra":false,"assigned_by_user_type_id":0,"date_to_show":""})"},
    {"setusergoal", "{" USER R"(,"goal_id":0,"end_date":""})"},
    {"removeusergoal", "{" USER_PRODUCT "}"},
    {"getavailablegoals", "{" USER_PRODUCT R"(,"end_date":""})"},
    {"getusersgoal", "{" USER_PRODUCT "}"},
    {"getusersgoalsbyproduct", R"({"user_ids":[0],"api_token":"","parent_id":0})"},
    {"updaterewardstatus", "{" USER R"(,"reward_id":0,"product_id":0})"},
    {"topicfeedback", "{" USER R"(,"topic_id":0,"topic_type":"","hintsUsed":0,"rating":0,"message":"","app_version":"",
          "platform_name":""})"},
    {"reportquestion", "{" USER R"(,"question_id":0,)" REPORT R"("device_model":"","app_version":"","platform_name":"",
          "platform_version":"","type":0})"},
    {"reporttopic",
     R"({"api_token":"","user_id":0,"topic_id":0,)" REPORT R"("app_version":"","device_model":"","platform_name":"",
          "platform_version":"","type":0})"},

    // Friends
    {"getleaderboarddata", "{" USER_PRODUCT R"(,"with_family":false,"with_class":false})"},
    {"sendmessage", R"({"sender_user_id":0,"api_token":"","receiver_user_id":0,"message_body":""})"},
    {"updatemessage", R"({"receiver_user_id":0,"api_token":"","message_ids":[0],"read":false,"delete":false})"},
    {"getconversationalmessages", "{" USER R"(,"partner_user_id":0})"},
    {"getunreadmessagescount", "{" USER "}"},
    {"recordevent", "{" USER_PRODUCT R"(,"tag":"","parameters":{}})"},
    {"getevents", "{" USER_PRODUCT R"(,"with_class":false,"with_family":false,"with_likes":false})"},
    {"likeevent", "{" USER R"(,"event_id":0})"},
};

#undef USER
#undef USER_PRODUCT
#undef REPORT
